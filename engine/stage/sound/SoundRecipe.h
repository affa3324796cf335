#pragma once

#include "engine/base/Sound.h"
#include "engine/stage/Assets.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <filesystem>
#include <string>
#include <vector>

// Sounds are written as notes, content/sounds/NAME.json, played by the instruments of content/instruments/.
// They are cooked when the game is built.
namespace Engine
{

enum class Wave
{
    Sine,
    Triangle,
    Noise // a rustle around the pitch
};
BOOST_DESCRIBE_ENUM(Wave, Sine, Triangle, Noise)

// An instrument sounds with all its layers at once. Times are in seconds.
struct InstrumentLayer
{
    Engine::Wave Wave = Wave::Sine;
    float Volume = 1;
    float Pitch = 1;       // times that of the note
    float Attack = 0.002f; // until it is at its loudest
    float Decay = 0.4f;    // from there until it has died away; 0 holds it for as long as the note
    float Release = 0;     // from the end of the note until silence; 0 lets it ring on
    float Bend = 0;        // semitones from which it glides to its pitch
    float BendSeconds = 0.1f;
    float Vibrato = 0; // in semitones
    float VibratoFrequency = 6;
};
BOOST_DESCRIBE_STRUCT(InstrumentLayer, (),
                      (Wave, Volume, Pitch, Attack, Decay, Release, Bend, BendSeconds, Vibrato,
                       VibratoFrequency))

struct Instrument
{
    std::vector<InstrumentLayer> Layers;
};
BOOST_DESCRIBE_STRUCT(Instrument, (), (Layers))

struct Track
{
    Asset<Engine::Instrument> Instrument;
    // One word a beat: "C5 E5+G5 - . | Bb4". A dash holds the notes before it, a dot is a rest, and bar lines
    // are for the reader.
    std::string Notes;
    float Volume = 1;
};
BOOST_DESCRIBE_STRUCT(Track, (), (Instrument, Notes, Volume))

struct SoundRecipe
{
    float Beat = 0.1f;  // in seconds
    bool Loops = false; // then it lasts its beats, and what rings on is heard at the start
    float Echo = 0;     // how loud each repetition is, compared with the one before
    float EchoSeconds = 0.15f;
    std::vector<Track> Tracks;
};
BOOST_DESCRIBE_STRUCT(SoundRecipe, (), (Beat, Loops, Echo, EchoSeconds, Tracks))

// The same recipe gives the same samples on every machine. They always reach the same peak: how loud a sound
// is in the game is up to whoever plays it. Raises an error for what cannot be played.
SoundClip Cook(const SoundRecipe& recipe);

// For the build: reads content/sounds/NAME.json with its instruments.
SoundClip CookFile(const std::filesystem::path& content, const std::string& name);

} // namespace Engine
