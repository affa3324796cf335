#include "tools/music/Score.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace Engine
{

namespace
{

constexpr int octave = 12;

using Bar = std::vector<std::string>;

struct Chord
{
    double Start = 0;
    std::vector<int> Tones; // 0 to 11, from the root
    int Bass = 0;           // the same
};

struct Entry
{
    std::string_view Name;
    std::vector<int> Steps;
};

const Entry chordKinds[] = {{"", {0, 4, 7}},         {"m", {0, 3, 7}},     {"6", {0, 4, 7, 9}},
                            {"m6", {0, 3, 7, 9}},    {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
                            {"maj7", {0, 4, 7, 11}}, {"sus", {0, 5, 7}},   {"7sus", {0, 5, 7, 10}},
                            {"add9", {0, 2, 4, 7}},  {"9", {0, 2, 4, 10}}};

constexpr std::pair<std::string_view, double> dynamics[] = {{"pp", 40}, {"p", 54}, {"mp", 68},
                                                            {"mf", 82}, {"f", 98}, {"ff", 114}};

// In the sound font's kit.
constexpr std::pair<char, int> drums[] = {{'k', 36}, {'t', 38}, {'s', 39}, {'b', 40}, {'h', 42},
                                          {'y', 49}, {'j', 54}, {'m', 70}, {'c', 75}, {'w', 76},
                                          {'v', 77}, {'i', 81}, {'e', 82}, {'x', 85}};

int Above(int lowest, int tone)
{
    return lowest + ((tone - lowest) % octave + octave) % octave;
}

[[noreturn]] void Refuse(const std::string& word, const std::string& what)
{
    throw std::invalid_argument("\"" + word + "\" is no " + what);
}

template <class Table, class Key>
auto Find(const Table& table, const Key& key, const std::string& word, const char* what)
{
    for (const auto& [name, value] : table)
        if (name == key)
            return value;
    Refuse(word, what);
}

// "Bb3", or "Bb" alone, which counts as that of octave 0.
int PitchOf(const std::string& note)
{
    constexpr std::string_view letters = "C.D.EF.G.A.B";
    const std::size_t letter = note.empty() ? std::string::npos : letters.find(note[0]);
    if (letter == std::string::npos || note[0] == '.')
        Refuse(note, "note");
    std::size_t next = 1;
    int pitch = static_cast<int>(letter);
    if (next < note.size() && (note[next] == 'b' || note[next] == '#'))
        pitch += note[next++] == '#' ? 1 : -1;
    if (next == note.size())
        return pitch + octave;
    if (next + 1 != note.size() || note[next] < '0' || note[next] > '8')
        Refuse(note, "note");
    return pitch + octave * (note[next] - '0' + 1);
}

std::vector<Bar> SplitBars(const std::string& text)
{
    std::vector<Bar> bars(1);
    std::istringstream words(text);
    for (std::string word; words >> word;)
        if (word == "|")
            bars.emplace_back();
        else
            bars.back().push_back(word);
    return bars;
}

std::vector<std::string> Split(const std::string& text, char separator)
{
    std::vector<std::string> parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, separator);)
        parts.push_back(part);
    return parts;
}

// "Am7" or "C/E".
Chord ReadChord(const std::string& word, double start)
{
    const std::vector<std::string> sides = Split(word, '/');
    const std::size_t rootLength = sides[0].size() > 1 && (sides[0][1] == 'b' || sides[0][1] == '#') ? 2 : 1;
    const int root = PitchOf(sides[0].substr(0, rootLength)) % octave;
    Chord chord{start, Find(chordKinds, std::string_view(sides[0]).substr(rootLength), word, "chord"), root};
    for (int& tone : chord.Tones)
        tone = (tone + root) % octave;
    if (sides.size() > 1)
        chord.Bass = PitchOf(sides[1]) % octave;
    return chord;
}

std::pair<int, int> ReadRange(const std::string& range)
{
    const std::vector<std::string> ends = Split(range, ' ');
    return {PitchOf(ends.at(0)), PitchOf(ends.back())};
}

// --- The voices of chords

// What so many players leave out: first the root, which the bass has, then the fifth.
std::vector<int> ChooseTones(const Chord& chord, int voices)
{
    std::vector<int> tones = chord.Tones;
    const auto count = static_cast<std::size_t>(voices);
    if (tones.size() > count)
        std::erase(tones, chord.Bass);
    if (tones.size() > count)
    {
        const int fifth = (chord.Tones[0] + 7) % octave;
        std::erase(tones, fifth);
        tones.resize(std::min(tones.size(), count));
    }
    return tones;
}

// Calls `use` with every rising choice of so many pitches.
template <class Use>
void ForEachChoice(const std::vector<int>& pitches, std::size_t from, int count, std::vector<int>& chosen,
                   const Use& use)
{
    if (count == 0)
        return use(chosen);
    for (std::size_t index = from; index < pitches.size(); ++index)
    {
        chosen.push_back(pitches[index]);
        ForEachChoice(pitches, index + 1, count - 1, chosen, use);
        chosen.pop_back();
    }
}

// The voices of each chord within the range. From one to the next they move as little as they can.
std::vector<std::vector<int>> FindVoices(const std::vector<Chord>& chords, const Part& part)
{
    const auto [low, high] = ReadRange(part.Range);
    const double middle = (low + high) / 2.0;
    std::vector<std::vector<int>> all;
    for (const Chord& chord : chords)
    {
        const std::vector<int> tones = ChooseTones(chord, part.Voices);
        std::vector<int> pitches;
        for (int pitch = low; pitch <= high; ++pitch)
            if (std::ranges::find(tones, pitch % octave) != tones.end())
                pitches.push_back(pitch);

        std::vector<int> best;
        double leastEffort = std::numeric_limits<double>::max();
        const auto weigh = [&](const std::vector<int>& voices)
        {
            double sum = 0;
            double effort = 0;
            std::array<bool, octave> heard{};
            for (std::size_t voice = 0; voice < voices.size(); ++voice)
            {
                const int gap = voice == 0 ? 2 : voices[voice] - voices[voice - 1];
                if (gap < 2 || gap > 9)
                    return;
                heard[static_cast<std::size_t>(voices[voice] % octave)] = true;
                sum += voices[voice];
                if (!all.empty())
                    effort += std::abs(voices[voice] - all.back()[voice]);
            }
            if (static_cast<std::size_t>(std::ranges::count(heard, true)) <
                std::min(voices.size(), tones.size()))
                return;
            effort += std::abs(sum / part.Voices - middle) * (all.empty() ? 2 : 0.5);
            if (effort < leastEffort)
            {
                leastEffort = effort;
                best = voices;
            }
        };
        std::vector<int> chosen;
        ForEachChoice(pitches, 0, part.Voices, chosen, weigh);
        if (best.empty())
            throw std::invalid_argument("there is no room for a chord within " + part.Range);
        all.push_back(std::move(best));
    }
    return all;
}

int FindBass(char letter, const std::vector<Chord>& chords, std::size_t now, bool begins, const Part& part)
{
    const int low = ReadRange(part.Range).first;
    const Chord& chord = chords[now];
    const int here = Above(low, chord.Bass);
    const int fifth = Above(low, chord.Tones[0] + 7);
    if (letter == 'R' || (letter == 'Q' && begins)) // a chord begins with its root
        return here;
    if (letter == 'Q')
        return fifth == here ? Above(low, chord.Tones[0]) : fifth;
    if (letter != 'L')
        Refuse(std::string(1, letter), "voice");
    const int next = Above(low, chords[(now + 1) % chords.size()].Bass);
    if (next == here)
        return fifth;
    // Out of the scale's notes the one beside the next bass, from the side where this one is.
    const int side = next < here || next - 2 < low ? 1 : -1;
    constexpr std::string_view scale = "C.D.EF.G.A.B";
    const int neighbour = next + side;
    return scale[static_cast<std::size_t>(neighbour % octave)] == '.' ? next + 2 * side : neighbour;
}

// --- A part

class Reader
{
public:
    Reader(const Score& score, const Orchestra& orchestra)
        : _score(score)
        , _orchestra(orchestra)
    {
    }

    ScoreNotes Read()
    {
        for (const Section& section : _score.Sections)
        {
            const std::vector<Bar> bars = SplitBars(section.Chords);
            _chords.clear();
            for (std::size_t bar = 0; bar < bars.size(); ++bar)
                for (std::size_t chord = 0; chord < bars[bar].size(); ++chord)
                    _chords.push_back(
                        ReadChord(bars[bar][chord],
                                  (static_cast<double>(bar) +
                                   static_cast<double>(chord) / static_cast<double>(bars[bar].size())) *
                                      _score.Meter));
            for (const Part& part : section.Parts)
                ReadPart(section, part, bars.size());
            _all.Length += static_cast<double>(bars.size()) * _score.Meter;
        }
        return std::move(_all);
    }

private:
    void ReadPart(const Section& section, const Part& part, std::size_t barCount)
    {
        try
        {
            const bool isFigure = part.Notes.empty();
            const std::vector<Bar> bars = SplitBars(isFigure ? part.Figure : part.Notes);
            for (const Bar& bar : bars)
                if (static_cast<double>(bar.size()) * 4 != _score.Meter * part.Grid)
                    throw std::invalid_argument("a bar has " + std::to_string(bar.size()) + " words");
            if (!isFigure && bars.size() != barCount)
                throw std::invalid_argument("it has " + std::to_string(bars.size()) + " bars, the section " +
                                            std::to_string(barCount));
            _part = &part;
            _player = &_orchestra.Players.at(part.Player);
            _voices.clear();
            if (isFigure && part.Figure.find_first_of("123456789") != std::string::npos)
                _voices = FindVoices(_chords, part);

            const std::vector<std::string> ends =
                Split(part.Dynamics.empty() ? section.Dynamics : part.Dynamics, '<');
            const double quiet = Find(dynamics, std::string_view(ends.front()), ends.front(), "dynamic");
            const double loud = Find(dynamics, std::string_view(ends.back()), ends.back(), "dynamic");
            const std::size_t perBar = bars.front().size();
            _sounding = _all.Notes.size();
            for (std::size_t index = 0; index < barCount * perBar; ++index)
            {
                const double progress = static_cast<double>(index) / static_cast<double>(barCount * perBar);
                ReadWord(bars[index / perBar % bars.size()][index % perBar],
                         static_cast<double>(index) * Step(),
                         section.Volume * std::lerp(quiet, loud, progress));
            }
        }
        catch (const std::exception& error)
        {
            throw std::invalid_argument(section.Name + ", " + part.Player + ": " + error.what());
        }
    }

    double Step() const { return 4.0 / _part->Grid; } // quarters of a word

    void ReadWord(const std::string& word, double start, double loudness)
    {
        if (word == "-")
        {
            for (std::size_t index = _sounding; index < _all.Notes.size(); ++index)
                HoldOn(_all.Notes[index]);
            return;
        }
        _sounding = _all.Notes.size();
        if (word == ".")
            return;
        const std::vector<std::string> parts = Split(word, '/');
        const double length = Step() / static_cast<double>(parts.size());
        for (std::size_t index = 0; index < parts.size(); ++index)
            ReadNote(parts[index], start + static_cast<double>(index) * length, length, loudness);
    }

    // A note that is held over the next beat is what a rhythm leans on.
    void HoldOn(ScoreNote& note) const
    {
        constexpr double accent = 10;
        if (note.Length <= Step() && std::fmod(note.Start - _all.Length, _score.Pulse) != 0)
            note.Loudness += accent;
        note.Length += Step();
    }

    void ReadNote(std::string text, double start, double length, double loudness)
    {
        constexpr double accent = 14;
        constexpr double shortened = 0.45;
        constexpr double beatAccent = 5;
        bool isShort = false;
        for (; !text.empty() && std::string_view("!?'").find(text.back()) != std::string_view::npos;
             text.pop_back())
        {
            isShort |= text.back() == '\'';
            loudness += text.back() == '!' ? accent : text.back() == '?' ? -accent : 0;
        }
        const bool isOnBar = std::fmod(start, _score.Meter) == 0;
        const bool isOnBeat = std::fmod(std::fmod(start, _score.Meter), _score.Pulse) == 0;
        loudness += isOnBar ? beatAccent : isOnBeat ? 0 : -beatAccent;
        for (const int pitch : FindPitches(text, start))
            _all.Notes.push_back({_all.Length + start, length * (isShort ? shortened : _player->Length),
                                  pitch + _part->Transpose, loudness, _part->Player});
    }

    std::vector<int> FindPitches(const std::string& text, double start) const
    {
        std::vector<int> pitches;
        if (_player->IsDrums || !_part->Notes.empty())
        {
            for (const std::string& note : Split(text, '+'))
                pitches.push_back(_player->IsDrums ? Find(drums, note[0], note, "drum") : PitchOf(note));
            return pitches;
        }
        constexpr double tolerance = 1e-6;
        std::size_t now = 0;
        while (now + 1 < _chords.size() && _chords[now + 1].Start <= start + tolerance)
            ++now;
        if (_voices.empty())
            return {FindBass(text[0], _chords, now, start - _chords[now].Start < tolerance, *_part)};
        for (const char digit : text)
            pitches.push_back(_voices[now].at(static_cast<std::size_t>(digit - '1')));
        return pitches;
    }

    const Score& _score;
    const Orchestra& _orchestra;
    std::vector<Chord> _chords; // of the section, which starts at 0
    const Part* _part = nullptr;
    const Player* _player = nullptr;
    std::vector<std::vector<int>> _voices; // of each chord
    std::size_t _sounding = 0;             // the first note that a dash holds
    ScoreNotes _all;
};

} // namespace

ScoreNotes ReadNotes(const Score& score, const Orchestra& orchestra)
{
    return Reader(score, orchestra).Read();
}

} // namespace Engine
