/*
 * Checks the way from a written score to sound: ReadNotes turns the words and figures of a part
 * into timed notes, Perform plays them into a clip, and MeasureLoudness measures samples. The
 * score tests share a small orchestra and compare start, length and pitch, counted in beats and
 * semitones.
 */
#include "tools/music/Loudness.h"
#include "tools/music/Performance.h"
#include "tools/music/Score.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <stdexcept>
#include <string>
#include <tuple>
#include <vector>

namespace Engine
{

namespace
{

const Orchestra trio{{{"flute", {.Program = 73}}, {"bass", {.Program = 32}}, {"drums", {.IsDrums = true}}}};

Score OneSection(const std::string& chords, Part part)
{
    return {.Sections = {{.Name = "A", .Chords = chords, .Parts = {std::move(part)}}}};
}

using Note = std::tuple<double, double, int>; // start, length, pitch

std::vector<Note> NotesOf(const Score& score)
{
    std::vector<Note> notes;
    for (const ScoreNote& note : ReadNotes(score, trio).Notes)
        notes.emplace_back(note.Start, note.Length, note.Pitch);
    return notes;
}

} // namespace

TEST(Scores, HoldRestAndShareWords)
{
    // Each word is one of four steps in the bar. The dash holds C5 for a second beat, the dot
    // rests, and the slash splits the last beat into halves.
    const Score score = OneSection("C", {.Player = "flute", .Notes = "C5 - . Bb4/C5", .Grid = 4});
    EXPECT_EQ(NotesOf(score), (std::vector<Note>{{0, 2, 72}, {3, 0.5, 70}, {3.5, 0.5, 72}}));
}

// A figure follows the chords: its voices stay close, and the bass leads over.
TEST(Scores, RepeatFiguresOverTheirChords)
{
    // All voices stay between C4, 60, and C5, 72. So C is played as 64, 67, 72 and F as 65, 69,
    // 72, where each voice moves by two semitones at most.
    const Score voices =
        OneSection("C | F", {.Player = "flute", .Figure = "123 - - -", .Grid = 4, .Range = "C4 C5"});
    EXPECT_EQ(NotesOf(voices),
              (std::vector<Note>{{0, 4, 64}, {0, 4, 67}, {0, 4, 72}, {4, 4, 65}, {4, 4, 69}, {4, 4, 72}}));
    // R is the root and Q the fifth, which for F lies below it at 36. L leads to the next chord:
    // 40 is one semitone under the 41 that follows.
    const Score bass = OneSection("C | F", {.Player = "bass", .Figure = "R . Q L", .Grid = 4, .Range = "C2"});
    EXPECT_EQ(NotesOf(bass),
              (std::vector<Note>{{0, 1, 36}, {2, 1, 43}, {3, 1, 40}, {4, 1, 41}, {6, 1, 36}, {7, 1, 38}}));
}

TEST(Scores, NameWhatCannotBePlayed)
{
    // Each entry has one fault: an unknown note, a bar one step short, one bar for two chords, a
    // player who isn't there, an unknown chord, and a range too narrow for three voices.
    for (const auto& [chords, part] :
         {std::pair("C", Part{.Player = "flute", .Notes = "H5 . . .", .Grid = 4}),
          {"C", Part{.Player = "flute", .Notes = "C5 . .", .Grid = 4}},
          {"C | F", Part{.Player = "flute", .Notes = "C5 . . .", .Grid = 4}},
          {"C", Part{.Player = "tuba", .Notes = "C5 . . .", .Grid = 4}},
          {"Cx", Part{.Player = "flute", .Notes = "C5 . . .", .Grid = 4}},
          {"C", Part{.Player = "flute", .Figure = "123 . . .", .Grid = 4, .Range = "C4 D4"}}})
        EXPECT_THROW(ReadNotes(OneSection(chords, part), trio), std::exception)
            << chords << ": " << part.Notes;
}

TEST(Loudness, IsThatOfTheStandard)
{
    constexpr int samplesPerSecond = 48000;
    std::vector<float> tone(3 * samplesPerSecond);
    for (std::size_t index = 0; index < tone.size(); ++index)
        tone[index] = static_cast<float>(
            std::sin(2 * std::numbers::pi * 997 * static_cast<double>(index) / samplesPerSecond));
    // A full sine has a mean square of one half, and ten times the logarithm of that is -3.01.
    EXPECT_NEAR(MeasureLoudness(tone, samplesPerSecond), -3.01, 0.05);
    // The added half is zeros. If it were averaged in, the result would drop by about 3 more.
    tone.resize(2 * tone.size()); // silence doesn't count
    EXPECT_NEAR(MeasureLoudness(tone, samplesPerSecond), -3.01, 0.3);
}

TEST(Performances, LoopWithoutASeam)
{
    Score score = OneSection("C", {.Player = "flute", .Notes = "C5 - - -", .Grid = 4});
    score.Tempo = 120;
    score.Loops = true;
    const SoundClip clip = Perform(score, trio);
    // Four beats at 120 a minute last two seconds, so a looping clip gets no extra time for the
    // last note to fade.
    EXPECT_FLOAT_EQ(clip.Seconds(), 2);
    // When the clip repeats, its first sample follows its last, and a large jump between them
    // would be heard as a click.
    EXPECT_LT(std::abs(clip.Samples.front() - clip.Samples.back()), 3000);
}

} // namespace Engine
