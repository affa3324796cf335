#include "tools/music/Performance.h"

#include "engine/stage/DataReader.h"
#include "tools/music/Loudness.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <fluidsynth.h>
#include <map>
#include <memory>
#include <random>
#include <stdexcept>
#include <vector>

namespace Engine
{

namespace
{

constexpr int samplesPerSecond = 44100;
constexpr double loudness = -17; // LUFS
constexpr double ceiling = 0.8;
constexpr std::size_t seam = 2205; // samples in which the end of a loop becomes its start
constexpr double fadeSeconds = 0.5;

struct Event
{
    std::size_t Time; // in samples
    int Loudness;     // 0 ends the note
    int Pitch;
    int Channel;
};

// The channel of each player. The tenth belongs to drums.
std::map<std::string, int> ShareChannels(const ScoreNotes& notes, const Orchestra& orchestra)
{
    constexpr int drumChannel = 9;
    std::map<std::string, int> channels;
    int next = 0;
    for (const ScoreNote& note : notes.Notes)
    {
        if (channels.contains(note.Player))
            continue;
        next += next == drumChannel ? 1 : 0;
        channels[note.Player] = orchestra.Players.at(note.Player).IsDrums ? drumChannel : next++;
    }
    return channels;
}

// The second eighth of each quarter comes a little late.
double Swing(const Score& score, double time)
{
    const double quarter = std::floor(time);
    const double part = time - quarter;
    return quarter +
           (part < 0.5 ? part * 2 * score.Swing : score.Swing + (part - 0.5) * 2 * (1 - score.Swing));
}

// Players are never quite together. A loop is played two and a half times, so that what rings on at its end
// is there at its beginning.
std::vector<Event> MakeEvents(const Score& score, const ScoreNotes& notes,
                              const std::map<std::string, int>& channels)
{
    constexpr double latest = 0.012; // seconds
    constexpr double unevenness = 4;
    constexpr double shortest = 0.05; // quarters
    const double quarter = 60.0 / score.Tempo;
    std::vector<Event> events;
    std::minstd_rand random;
    const auto chance = [&random] { return static_cast<double>(random()) / std::minstd_rand::max(); };
    for (const ScoreNote& note : notes.Notes)
    {
        const double late = chance() * latest;
        const double force = note.Loudness + (chance() * 2 - 1) * unevenness;
        const double begin = Swing(score, note.Start);
        const double end = std::max(Swing(score, note.Start + note.Length), begin + shortest);
        for (int turn = 0; turn < (score.Loops ? 3 : 1); ++turn)
        {
            const auto at = [&](double time) {
                return static_cast<std::size_t>(((time + turn * notes.Length) * quarter + late) *
                                                samplesPerSecond);
            };
            const int channel = channels.at(note.Player);
            events.push_back(
                {at(begin), static_cast<int>(std::clamp(force, 1.0, 127.0)), note.Pitch, channel});
            events.push_back({at(end), 0, note.Pitch, channel});
        }
    }
    std::ranges::sort(events, {},
                      [](const Event& event)
                      { return std::tuple(event.Time, event.Loudness, event.Pitch, event.Channel); });
    return events;
}

std::vector<float> Play(const std::vector<Event>& events, const std::map<std::string, int>& channels,
                        const Orchestra& orchestra, std::size_t length)
{
    const std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)> settings(new_fluid_settings(),
                                                                                       delete_fluid_settings);
    for (const auto& [name, value] : {std::pair("synth.sample-rate", double(samplesPerSecond)),
                                      {"synth.gain", 0.5},
                                      {"synth.reverb.room-size", 0.55},
                                      {"synth.reverb.damp", 0.35},
                                      {"synth.reverb.level", 0.7}})
        fluid_settings_setnum(settings.get(), name, value);
    for (const auto& [name, value] :
         {std::pair("synth.polyphony", 512), {"synth.chorus.active", 0}, {"synth.dynamic-sample-loading", 1}})
        fluid_settings_setint(settings.get(), name, value);
    const std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)> synth(new_fluid_synth(settings.get()),
                                                                              delete_fluid_synth);
    if (!synth || fluid_synth_sfload(synth.get(), SOUND_FONT, 1) == FLUID_FAILED)
        throw std::runtime_error(std::string("The sound font cannot be read: ") + SOUND_FONT);

    constexpr int volume = 7;
    constexpr int pan = 10;
    constexpr int reverb = 91;
    for (const auto& [name, channel] : channels)
    {
        const Player& player = orchestra.Players.at(name);
        fluid_synth_program_change(synth.get(), channel, player.Program);
        fluid_synth_cc(synth.get(), channel, volume, player.Volume);
        fluid_synth_cc(synth.get(), channel, pan, 64 + player.Pan);
        fluid_synth_cc(synth.get(), channel, reverb, player.Reverb);
    }

    std::vector<float> left(length);
    std::vector<float> right(length);
    std::size_t now = 0;
    const auto playUntil = [&](std::size_t time)
    {
        const auto count = static_cast<int>(time - now);
        fluid_synth_write_float(synth.get(), count, left.data() + now, 0, 1, right.data() + now, 0, 1);
        now = time;
    };
    for (const Event& event : events)
    {
        if (event.Time >= length)
            break;
        playUntil(event.Time);
        if (event.Loudness > 0)
            fluid_synth_noteon(synth.get(), event.Channel, event.Pitch, event.Loudness);
        else
            fluid_synth_noteoff(synth.get(), event.Channel, event.Pitch);
    }
    playUntil(length);
    for (std::size_t index = 0; index < length; ++index)
        left[index] = (left[index] + right[index]) / 2;
    return left;
}

// --- The mix

// Bright and close: no rumble, more air, and less between loud and soft.
void Warm(std::vector<float>& samples)
{
    constexpr double threshold = 0.1;
    constexpr double ratio = 1.8;
    constexpr double attack = 0.025; // seconds
    constexpr double release = 0.25;
    Biquad rumble = Biquad::HighPass(50, 0.707, samplesPerSecond);
    Biquad air = Biquad::HighShelf(4000, 4, 0.707, samplesPerSecond);
    const double rising = 1 - std::exp(-1 / (attack * samplesPerSecond));
    const double falling = 1 - std::exp(-1 / (release * samplesPerSecond));
    double level = 0;
    for (float& sample : samples)
    {
        const double clear = air.Filter(rumble.Filter(sample));
        level += (std::abs(clear) - level) * (std::abs(clear) > level ? rising : falling);
        const double gain = level > threshold ? std::pow(level / threshold, 1 / ratio - 1) : 1;
        sample = static_cast<float>(clear * gain);
    }
}

// Turns loud moments down before they come, and slowly up again.
void Limit(std::vector<float>& samples)
{
    constexpr std::size_t ahead = samplesPerSecond / 300;
    constexpr double release = 0.08; // seconds
    const double rising = 1 - std::exp(-1 / (release * samplesPerSecond));
    std::vector<double> gains(samples.size(), 1);
    for (std::size_t index = 0; index < samples.size(); ++index)
        if (const double loud = std::abs(samples[index]); loud > ceiling)
            for (std::size_t before = index - std::min(index, ahead); before <= index; ++before)
                gains[before] = std::min(gains[before], ceiling / loud);
    std::deque<double> window(ahead, 1);
    double sum = ahead;
    double level = 1;
    for (std::size_t index = 0; index < samples.size(); ++index)
    {
        level = std::min(gains[index], level + (1 - level) * rising);
        sum += level - window.front();
        window.pop_front();
        window.push_back(level);
        samples[index] = static_cast<float>(std::clamp(samples[index] * sum / ahead, -ceiling, ceiling));
    }
}

// The second time round. Its first moments come out of the third.
std::vector<float> CutLoop(const std::vector<float>& samples, std::size_t length)
{
    std::vector<float> loop(samples.begin() + static_cast<std::ptrdiff_t>(length),
                            samples.begin() + static_cast<std::ptrdiff_t>(2 * length));
    for (std::size_t index = 0; index < seam; ++index)
        loop[index] = std::lerp(samples[2 * length + index], loop[index],
                                static_cast<float>(index) / static_cast<float>(seam));
    return loop;
}

void FadeOut(std::vector<float>& samples)
{
    const auto fade =
        std::min<std::size_t>(samples.size(), static_cast<std::size_t>(fadeSeconds * samplesPerSecond));
    for (std::size_t index = 0; index < fade; ++index)
        samples[samples.size() - 1 - index] *= static_cast<float>(index) / static_cast<float>(fade);
}

} // namespace

SoundClip Perform(const Score& score, const Orchestra& orchestra)
{
    const ScoreNotes notes = ReadNotes(score, orchestra);
    const std::map<std::string, int> channels = ShareChannels(notes, orchestra);
    const auto samplesOf = [&](double quarters)
    { return static_cast<std::size_t>(std::lround(quarters * 60 / score.Tempo * samplesPerSecond)); };
    const std::size_t once = samplesOf(notes.Length);
    const std::size_t whole = score.Loops ? 2 * once + samplesOf(2 * score.Meter)
                                          : once + static_cast<std::size_t>(score.Tail * samplesPerSecond);

    std::vector<float> samples = Play(MakeEvents(score, notes, channels), channels, orchestra, whole);
    Warm(samples);
    const double now = MeasureLoudness(score.Loops ? CutLoop(samples, once) : samples, samplesPerSecond);
    const auto gain = static_cast<float>(std::pow(10, (loudness - now) / 20));
    for (float& sample : samples)
        sample *= gain;
    Limit(samples);
    if (score.Loops)
        samples = CutLoop(samples, once);
    else
        FadeOut(samples);

    std::vector<std::int16_t> rounded;
    rounded.reserve(samples.size());
    for (const float sample : samples)
        rounded.push_back(static_cast<std::int16_t>(std::lround(sample * 32767)));
    return SoundClip(std::move(rounded), samplesPerSecond);
}

SoundClip PerformFile(const std::filesystem::path& content, const std::string& name)
{
    Assets none;
    return Perform(ReadRecordFile<Score>(content, "music/" + name + ".json", none),
                   ReadRecordFile<Orchestra>(content, "music/orchestra.json", none));
}

} // namespace Engine
