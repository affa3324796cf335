#include "core/audio/AudioService.h"
#include "core/audio/RecordingAudio.h"
#include "engine/base/Files.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Log.h"
#include "engine/base/Preferences.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/sound/SoundOutput.h"
#include "engine/stage/sound/Sounds.h"
#include "scenes/AudioBanks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <iterator>
#include <numeric>
#include <set>
#include <vector>

namespace Vorsk::Game
{

namespace
{

// A level is played in silence rather than not at all.
TEST(AudioBanks, ServeAsFarAsTheyAreSound)
{
    const Engine::TemporaryFolder content;
    const auto write = [&](const std::string& name, std::string_view text)
    { Engine::WriteFileSafely(content / "audio" / (name + ".json"), text); };
    write("banks", R"({ "Banks": [{ "Name": "Game", "AudioBank": "Game" },
                                  { "Name": "Common", "AudioBank": "Common" }] })");
    write("Game", R"({ "Id": "Game", "Events": [
        { "Id": "item_swap", "AudioDefinitions": [{ "Clip": "lost" }] }, { "Id": "level_start" }] })");
    // Cut off before the value, so it can't be parsed, and GetBank must find no such bank.
    write("Common", "{ \"Id\": ");

    Engine::Assets assets;
    Engine::AddSounds(assets, content / "");
    Engine::FrameClock clock;
    Engine::MemoryPreferences preferences;
    Engine::SoundOutput output({}, clock, Engine::SoundTarget::Recording);
    Audio::AudioService audio(output, preferences, clock, {.Config = ReadAudioConfig(content / "", assets)});
    Audio::AudioBankLoader loader = MakeAudioBankLoader(audio.Config(), content / "", assets);

    std::string log;
    // Set up after the config is read, so the text holds only what is said from the loading of the
    // banks on.
    const Engine::LogSink sink([&](Engine::LogLevel, std::string_view text) { log += text; });
    Engine::TaskScope tasks;
    // Game comes twice and must still end up with two events, not four.
    for (const char* bank : {"Game", "Common", "Game"})
        tasks.Start(AddBankAsync(loader, audio, bank));
    EXPECT_THAT(log, testing::HasSubstr("audio/Game.json:2: sounds/lost.ogg"));
    EXPECT_THAT(log, testing::HasSubstr("Common.json"));
    ASSERT_TRUE(audio.GetBank("Game"));
    EXPECT_EQ(audio.GetBank("Game")->Events.size(), 2u);
    EXPECT_FALSE(audio.GetBank("Common"));
    audio.PlayEvent(Audio::AudioEvents::ItemSwap);
}

// Those of the game.
std::vector<Audio::AudioEvent> ReadEvents()
{
    Engine::Assets assets;
    Engine::AddSounds(assets, Engine::ContentFolder());
    const Audio::AudioServiceConfig config = ReadAudioConfig(Engine::ContentFolder(), assets);
    Audio::AudioBankLoader loader = MakeAudioBankLoader(config, Engine::ContentFolder(), assets);
    Audio::RecordingAudio audio;
    Engine::TaskScope tasks;
    for (const Audio::AudioBankAsset& asset : config.Banks)
        tasks.Start(AddBankAsync(loader, audio, asset.Name));
    // If no bank were loaded, the callers would loop over nothing and pass.
    EXPECT_EQ(audio.Loaded.size(), 3u);
    std::vector<Audio::AudioEvent> events;
    for (const auto& [id, bank] : audio.Loaded)
        std::ranges::copy(bank.Events, std::back_inserter(events));
    return events;
}

// Dozens of coins that fly at once would shout everything else down.
TEST(AudioBanks, PlayTheSameSoundOnceWithinATenthOfASecond)
{
    // front() is reached only when the cool-down is below 0.1 s, so such an event needs at least
    // one sound.
    for (const Audio::AudioEvent& event : ReadEvents())
        EXPECT_TRUE(event.CoolDownDuration >= 0.1f || event.AudioDefinitions.front().Loop) << event.Id;
}

// What plays together with a loop is stopped with it, such as a fanfare when the player hurries on.
TEST(AudioBanks, LetNothingBreakOffThatIsStoppedWithALoop)
{
    // One loop binds all sounds of its event, also those that play only once.
    for (const Audio::AudioEvent& event : ReadEvents())
        if (std::ranges::any_of(event.AudioDefinitions, &Audio::AudioDefinition::Loop))
            for (const Audio::AudioDefinition& sound : event.AudioDefinitions)
                EXPECT_GT(sound.FadeOutDuration, 0) << sound.Clip->Name;
}

// Coins and moves fly by the dozen, and the same long note each tenth of a second hammers.
TEST(AudioBanks, HammerOnNoNoteWhenDozensFly)
{
    constexpr float bearable = 0.3f; // seconds between two equal notes
    for (const Audio::AudioEvent& event : ReadEvents())
        if (event.Id == "coins_fly" || event.Id == "powerup_created" ||
            event.Id == "end_sequence_booster_spawn")
        {
            std::set<long> semitones;
            // Pitch is a factor, and a doubling makes 12 semitones: 1 gives 0, 2 gives 12, and
            // 1.01 gives about 0.17, which rounds to 0 and counts as the same note as 1.
            for (const Audio::AudioDefinition& sound : event.AudioDefinitions)
                semitones.insert(std::lround(12 * std::log2(sound.Pitch)));
            // If the notes take turns, the same one is back after the cool-down times their
            // number: 0.1 s with four notes makes 0.4 s, with two only 0.2 s, which is too soon.
            EXPECT_GE(event.CoolDownDuration * static_cast<float>(semitones.size()), bearable) << event.Id;
        }
}

// Players come home every few minutes, and stay for less than its tune takes.
TEST(AudioBanks, WelcomeThePlayerHomeWithAnotherPartOfTheTuneEachTime)
{
    Engine::Assets assets;
    Engine::AddSounds(assets, Engine::ContentFolder());
    Engine::FrameClock clock;
    Engine::MemoryPreferences preferences;
    Engine::SoundOutput output({}, clock, Engine::SoundTarget::Recording);
    Audio::AudioService audio(output, preferences, clock,
                              {.Config = ReadAudioConfig(Engine::ContentFolder(), assets)});
    Audio::AudioBankLoader loader = MakeAudioBankLoader(audio.Config(), Engine::ContentFolder(), assets);
    Engine::TaskScope tasks;
    tasks.Start(AddBankAsync(loader, audio, "World"));

    // The steps after the stop let the music die away, so that the next recording holds none of
    // it.
    const auto hear = [&]
    {
        audio.PlayEvent(Audio::AudioEvents::WorldMusic);
        clock.Step(std::chrono::seconds(1));
        clock.Step(std::chrono::seconds(1)); // until it has come in
        std::vector<float> heard = output.Record(2);
        audio.StopEvent(Audio::AudioEvents::WorldMusic);
        clock.Step(std::chrono::seconds(1));
        clock.Step(std::chrono::seconds(1));
        return heard;
    };
    const std::vector<float> first = hear();
    const std::vector<float> second = hear();
    const float loudness = std::inner_product(first.begin(), first.end(), first.begin(), 0.0f);
    EXPECT_GT(loudness, 1);
    // The same part twice would give `loudness` again, while different parts largely cancel out:
    // {1, -1} with itself makes 2, with {1, 1} it makes 0. The second recording must be at least
    // as long as the first, as only the first one's end is watched.
    EXPECT_LT(std::inner_product(first.begin(), first.end(), second.begin(), 0.0f), loudness / 2);
}

} // namespace

} // namespace Vorsk::Game
