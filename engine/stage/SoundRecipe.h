#pragma once

#include "engine/base/Curve.h"
#include "engine/base/Sound.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <string>
#include <vector>

// Sounds are written as recipes, content/sounds/NAME.json, and cooked when the game is built.
namespace Engine
{

enum class Wave
{
    Sine,
    Triangle,
    Square,
    Saw,
    Noise
};
BOOST_DESCRIBE_ENUM(Wave, Sine, Triangle, Square, Saw, Noise)

// One voice. Curves run over its own seconds.
struct Tone
{
    Engine::Wave Wave = Wave::Sine;
    float Start = 0;
    float Seconds = 0.2f;
    Curve Frequency;            // in hertz
    Curve Loudness;             // from 0 to 1
    float Vibrato = 0;          // in semitones
    float VibratoFrequency = 6; // in hertz
    Curve LowPass;              // cut-off in hertz; without keys everything passes
};
BOOST_DESCRIBE_STRUCT(Tone, (),
                      (Wave, Start, Seconds, Frequency, Loudness, Vibrato, VibratoFrequency, LowPass))

struct SoundRecipe
{
    std::string Name;
    float Seconds = 0; // 0 ends with the last tone; a loop needs its exact length
    float Echo = 0;    // how loud each repetition is
    float EchoSeconds = 0.1f;
    std::vector<Tone> Tones;
};
BOOST_DESCRIBE_STRUCT(SoundRecipe, (), (Name, Seconds, Echo, EchoSeconds, Tones))

// The same recipe always gives the same samples.
SoundClip Cook(const SoundRecipe& recipe);

} // namespace Engine
