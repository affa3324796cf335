#pragma once

#include "engine/base/OrderedMap.h"

#include <boost/describe/class.hpp>

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

// Music is written as scores, content/music/NAME.json, for the players in content/music/orchestra.json. It is
// played while the game is built.
//
// A score is a row of sections, each with its chords, one or more a bar: "C | Am7 | Dm7 G7". Bars of notes
// are divided by the same lines. A word is a note, "C5" or "E4+G4"; "-" holds the one before, "." rests, and
// "C5/D5" share the time of a word. Behind a note "!" makes it louder, "?" softer and "'" short.
namespace Engine
{

// One of the sound font's instruments.
struct Player
{
    int Program = 0;
    bool IsDrums = false;
    int Volume = 100;
    int Pan = 0;
    int Reverb = 40;
    float Length = 1; // the part of its time for which a note is held
};
BOOST_DESCRIBE_STRUCT(Player, (), (Program, IsDrums, Volume, Pan, Reverb, Length))

struct Orchestra
{
    OrderedMap<std::string, Player> Players;
};
BOOST_DESCRIBE_STRUCT(Orchestra, (), (Players))

// Either written out, or a figure that repeats over the chords. The words of a figure are voices of the
// chord, "1" the lowest or "23" two of them, and for the bass "R" the root, "Q" the fifth and "L" a step that
// leads to the next chord. Drums are single letters.
struct Part
{
    std::string Player;
    std::string Notes;
    std::string Figure;
    int Grid = 8;                // words in a whole note
    std::string Range = "E3 C5"; // of a figure
    int Voices = 3;              // the same
    std::string Dynamics;        // "p", or "p<mf" for what grows; without any, the section's
    int Transpose = 0;           // semitones
};
BOOST_DESCRIBE_STRUCT(Part, (), (Player, Notes, Figure, Grid, Range, Voices, Dynamics, Transpose))

struct Section
{
    std::string Name;
    std::string Chords;
    std::string Dynamics = "mf";
    float Volume = 1;
    std::vector<Part> Parts;
};
BOOST_DESCRIBE_STRUCT(Section, (), (Name, Chords, Dynamics, Volume, Parts))

struct Score
{
    float Tempo = 100;  // quarters a minute
    float Meter = 4;    // quarters in a bar
    float Pulse = 1;    // quarters from one beat to the next
    float Swing = 0.5f; // where the second eighth of a quarter falls
    bool Loops = false;
    float Tail = 2; // seconds in which the last notes ring on, where it doesn't loop
    std::vector<Section> Sections;
};
BOOST_DESCRIBE_STRUCT(Score, (), (Tempo, Meter, Pulse, Swing, Loops, Tail, Sections))

// Times are in quarters from the beginning.
struct ScoreNote
{
    double Start = 0;
    double Length = 0;
    int Pitch = 0;       // as MIDI counts, or the number of a drum
    double Loudness = 0; // 0 to 127
    std::string Player;
};

struct ScoreNotes
{
    std::vector<ScoreNote> Notes;
    double Length = 0;
};

// Raises an error that names the bar for what cannot be played.
ScoreNotes ReadNotes(const Score& score, const Orchestra& orchestra);

} // namespace Engine
