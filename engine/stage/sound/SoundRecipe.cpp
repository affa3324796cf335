#include "engine/stage/sound/SoundRecipe.h"

#include "engine/stage/DataReader.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <sstream>
#include <stdexcept>

namespace Engine
{

namespace
{

constexpr int samplesPerSecond = 44100;
constexpr double longestSeconds = 120;
constexpr double peak = 0.9;
constexpr double faintestEcho = 0.03;

// The mathematical functions of the standard library differ in their last bits from machine to machine.
double Sine(double turns)
{
    // The nearest quarter turns around 0 hold all values.
    double angle = turns - std::floor(turns + 0.5);
    if (std::abs(angle) > 0.25)
        angle = std::copysign(0.5, angle) - angle;
    const double x = angle * 6.283185307179586;
    const double square = x * x;
    return x *
           (1 - square / 6 * (1 - square / 20 * (1 - square / 42 * (1 - square / 72 * (1 - square / 110)))));
}

double PowerOfTwo(double exponent)
{
    const double whole = std::floor(exponent + 0.5);
    const double x = (exponent - whole) * 0.6931471805599453;
    const double rest =
        1 + x * (1 + x / 2 * (1 + x / 3 * (1 + x / 4 * (1 + x / 5 * (1 + x / 6 * (1 + x / 7))))));
    return std::ldexp(rest, static_cast<int>(whole));
}

double WaveAt(Wave wave, double turns)
{
    if (wave == Wave::Sine)
        return Sine(turns);
    return 1 - 4 * std::abs(turns + 0.25 - std::floor(turns + 0.25) - 0.5);
}

// Lets pass what lies around a frequency.
class BandPass
{
public:
    explicit BandPass(double width)
        : _width(width)
    {
    }

    double Filter(double sample, double frequency)
    {
        constexpr double highest = 0.45; // of the samples in a second
        constexpr double evenLoudness = 5000;
        const double turns = std::min(frequency / samplesPerSecond, highest) / 2;
        const double step = Sine(turns) / Sine(turns + 0.25);
        const double band = (_band + step * (sample - _low)) / (1 + step * (step + _width));
        const double low = _low + step * band;
        _band = 2 * band - _band;
        _low = 2 * low - _low;
        // The lower and the narrower, the less of the noise is left.
        return band * std::sqrt(evenLoudness * _width / frequency);
    }

private:
    double _width;
    double _low = 0;
    double _band = 0;
};

// Bends what comes near 1 or goes beyond it, and leaves the rest as it is.
double PressTogether(double sample)
{
    const double x = std::clamp(sample, -3.0, 3.0);
    return x * (27 + x * x) / (27 + 9 * x * x);
}

struct Note
{
    double Start = 0;
    double Seconds = 0;
    double Frequency = 0;
};

double FrequencyOf(const std::string& note)
{
    constexpr std::string_view names = "C D EF G A B";
    std::size_t place = 1;
    const std::size_t step = note.empty() ? std::string::npos : names.find(note[0]);
    int semitone = static_cast<int>(step);
    if (place < note.size() && (note[place] == '#' || note[place] == 'b'))
        semitone += note[place++] == '#' ? 1 : -1;
    if (step == std::string::npos || note[0] == ' ' || place + 1 != note.size() || note[place] < '0' ||
        note[place] > '9')
        throw std::invalid_argument('"' + note + "\" is no note");
    constexpr int a4 = 4 * 12 + 9;
    return 440 * PowerOfTwo(((note[place] - '0') * 12 + semitone - a4) / 12.0);
}

// The notes of a track; moves the end of the recipe on.
std::vector<Note> ReadNotes(const Track& track, double beat, double& end)
{
    std::vector<Note> notes;
    std::size_t chord = 0; // where the notes begin that a dash holds
    double now = 0;
    std::istringstream words(track.Notes);
    for (std::string word; words >> word;)
    {
        if (word == "|")
            continue;
        if (word == "-")
            for (std::size_t index = chord; index < notes.size(); ++index)
                notes[index].Seconds += beat;
        else
        {
            chord = notes.size();
            std::istringstream names(word == "." ? "" : word);
            for (std::string name; std::getline(names, name, '+');)
                notes.push_back({now, beat, FrequencyOf(name)});
        }
        now += beat;
    }
    end = std::max(end, now);
    return notes;
}

std::size_t SampleAt(double seconds)
{
    if (!(seconds >= 0 && seconds <= longestSeconds))
        throw std::invalid_argument("a sound lasts from 0 to " + std::to_string(int(longestSeconds)) +
                                    " seconds");
    return static_cast<std::size_t>(std::floor(seconds * samplesPerSecond + 0.5));
}

void Play(const InstrumentLayer& layer, const Note& note, unsigned seed, std::vector<double>& samples)
{
    constexpr double silence = 0.001;
    constexpr double doublings = 9.965784284662087; // from there to 1
    double end = layer.Release > 0 ? note.Seconds + layer.Release : HUGE_VAL;
    if (layer.Decay > 0)
        end = std::min<double>(end, layer.Attack + layer.Decay);
    else if (!(layer.Release > 0))
        throw std::invalid_argument("an instrument needs a decay or a release");
    if (!(layer.Width > 0))
        throw std::invalid_argument("noise needs some width");
    const std::size_t length = SampleAt(end);
    if (samples.size() < length)
        samples.resize(length);

    const double fading = layer.Decay > 0 ? PowerOfTwo(-doublings / layer.Decay / samplesPerSecond) : 1;
    const double pitch = layer.Frequency > 0 ? layer.Frequency : note.Frequency * layer.Pitch;
    std::minstd_rand random(seed);
    BandPass filter(layer.Width);
    double level = 1;
    double turns = 0;
    for (std::size_t index = 0; index < length; ++index)
    {
        const double time = static_cast<double>(index) / samplesPerSecond;
        double semitones = 0;
        if (time < layer.BendSeconds)
            semitones += layer.Bend * (1 - time / layer.BendSeconds);
        if (layer.Vibrato != 0)
            semitones += layer.Vibrato * Sine(layer.VibratoFrequency * time);
        const double frequency = pitch * (semitones == 0 ? 1 : PowerOfTwo(semitones / 12));
        turns += frequency / samplesPerSecond;

        double loudness = layer.Volume;
        if (time < layer.Attack)
            loudness *= time / layer.Attack;
        else if (layer.Decay > 0)
            loudness *= ((level *= fading) - silence) / (1 - silence);
        if (layer.Release > 0 && time > note.Seconds)
            loudness *= (end - time) / (end - note.Seconds);
        samples[index] +=
            loudness * (layer.Wave == Wave::Noise
                            ? filter.Filter(static_cast<double>(random()) / 0x40000000 - 1, frequency)
                            : WaveAt(layer.Wave, turns));
    }
}

// Adds a note and its echoes to the whole.
void Mix(const std::vector<double>& note, double start, double volume, const SoundRecipe& recipe,
         std::vector<double>& whole)
{
    for (double echo = 1; echo > faintestEcho; echo *= recipe.Echo, start += recipe.EchoSeconds)
    {
        std::size_t place = SampleAt(start);
        if (!recipe.Loops && whole.size() < place + note.size())
            whole.resize(place + note.size());
        for (const double sample : note)
            whole[place++ % whole.size()] += echo * volume * sample;
    }
}

// Many echoes that blur into each other, as Schroeder has them: some that come again and again, ever duller,
// and some that only spread what there is.
std::vector<double> AnswerOfRoom(const std::vector<double>& sound)
{
    constexpr double seconds = 0.6;
    constexpr int walls[] = {1051, 1213, 1399, 1571, 1747, 1901}; // there and back, in samples
    constexpr double reflected = 0.7;
    constexpr double dulled = 0.35;
    std::vector<double> answer(sound.size() + SampleAt(seconds));
    std::vector<double> wall(answer.size());
    for (const std::size_t delay : walls)
    {
        double dull = 0;
        for (std::size_t index = 0; index < wall.size(); ++index)
        {
            if (index >= delay)
                dull += (1 - dulled) * (wall[index - delay] - dull);
            wall[index] = (index < sound.size() ? sound[index] : 0) + reflected * dull;
            answer[index] += index >= delay ? wall[index - delay] / std::size(walls) : 0;
        }
    }
    for (const std::size_t delay : {241, 113, 37})
    {
        constexpr double spread = 0.6;
        for (std::size_t index = 0; index < wall.size(); ++index)
        {
            const double before = index >= delay ? wall[index - delay] : 0;
            wall[index] = answer[index] + spread * before;
            answer[index] = before - spread * wall[index];
        }
    }
    return answer;
}

double Loudest(const std::vector<double>& samples)
{
    double loudest = 0;
    for (const double sample : samples)
        loudest = std::max(loudest, std::abs(sample));
    return loudest;
}

} // namespace

SoundClip Cook(const SoundRecipe& recipe)
{
    if (!(recipe.Beat > 0) || !(recipe.Echo >= 0 && recipe.Echo < 1))
        throw std::invalid_argument("a beat takes some time, and an echo is fainter than what it repeats");

    double end = 0;
    std::vector<std::vector<Note>> tracks;
    for (const Track& track : recipe.Tracks)
        tracks.push_back(ReadNotes(track, recipe.Beat, end));

    std::vector<double> whole(recipe.Loops ? SampleAt(end) : 0);
    std::vector<double> sound;
    unsigned seed = 1;
    for (std::size_t index = 0; index < tracks.size(); ++index)
        for (const Note& note : tracks[index])
        {
            sound.clear();
            for (const InstrumentLayer& layer : recipe.Tracks[index].Instrument->Layers)
                Play(layer, note, seed++, sound);
            Mix(sound, note.Start, recipe.Tracks[index].Volume, recipe, whole);
        }

    if (recipe.Room > 0)
    {
        const std::vector<double> answer = AnswerOfRoom(whole);
        if (!recipe.Loops)
            whole.resize(answer.size());
        for (std::size_t index = 0; index < answer.size(); ++index)
            whole[index % whole.size()] += recipe.Room * answer[index];
    }

    double loudest = Loudest(whole);
    if (!(loudest > 0))
        throw std::invalid_argument("nothing is heard");
    if (recipe.Press > 0)
    {
        for (double& sample : whole)
            sample = PressTogether(sample / loudest * recipe.Press);
        loudest = Loudest(whole);
    }
    std::vector<std::int16_t> samples;
    samples.reserve(whole.size());
    for (const double sample : whole)
        samples.push_back(static_cast<std::int16_t>(std::lround(sample / loudest * peak * INT16_MAX)));
    return SoundClip(std::move(samples), samplesPerSecond);
}

SoundClip CookFile(const std::filesystem::path& content, const std::string& name)
{
    const std::string file = "sounds/" + name + ".json";
    Assets assets;
    assets.SetLoader<Instrument>(
        [&](const std::string& instrument)
        {
            return std::make_shared<Instrument>(
                ReadRecordFile<Instrument>(content, "instruments/" + instrument + ".json", assets));
        },
        nullptr);
    const auto recipe = ReadRecordFile<SoundRecipe>(content, file, assets);
    for (const Track& track : recipe.Tracks)
        if (!track.Instrument)
            throw ContentError(file + ": a track needs an instrument");
    try
    {
        SoundClip clip = Cook(recipe);
        clip.Name = name;
        return clip;
    }
    catch (const std::invalid_argument& error)
    {
        throw ContentError(file + ": " + error.what());
    }
}

} // namespace Engine
