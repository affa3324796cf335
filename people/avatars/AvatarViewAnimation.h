/*
 * Gives each expression of an avatar a fixed number and describes the names to Boost.Describe, so
 * that code can turn a value into its name and back. AvatarView keeps its clips in a list ordered
 * by these numbers.
 */
#pragma once

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

// What an avatar can express.
enum class AvatarViewAnimation : std::int32_t
{
    // Lies outside the list of clips, whose places begin at 0.
    None = -1,
    Idle1 = 0,
    Happy1 = 1,
    Happy2 = 2,
    Angry1 = 3,
    Angry2 = 4,
    Nervous1 = 5,
    Sad1 = 6,
    // The numbers don't follow the names here: Happy4 is 7 and Happy3 is 8.
    Happy4 = 7,
    Happy3 = 8,
    Happy5 = 9,
    ThumbsUp = 10,
    Cursing = 11,
    Peace = 12,
    Waving = 13,
    Idle0 = 14,
    Idle2 = 15,
    Surprised = 16,
    Confetti = 17,
    CryRiver = 18,
    Greed = 19,
    Hearts = 20,
    StarEyes = 21,
    Annoyed = 22,
    Smirk = 23,
    Taunt = 24,
    Curious = 25,
    Sleeping = 26,
    SmirkReaction = 27,
    AngrySmoke = 28,
    Dizzy = 29,
    Facepalm = 30,
    Grace = 31,
    Knockout = 32,
    Lovely = 33,
    MindBlown = 34,
    Nauseous = 35,
    Nope = 36,
    Ok = 37,
    Prank = 38,
    Quiet = 39,
    Shocked = 40,
    Stop = 41,
    TauntLaugh = 42,
    SmirkLaugh = 43
};
// A new value must be named here too, or Boost.Describe doesn't know it.
BOOST_DESCRIBE_ENUM(AvatarViewAnimation, None, Idle1, Happy1, Happy2, Angry1, Angry2, Nervous1, Sad1, Happy4,
                    Happy3, Happy5, ThumbsUp, Cursing, Peace, Waving, Idle0, Idle2, Surprised, Confetti,
                    CryRiver, Greed, Hearts, StarEyes, Annoyed, Smirk, Taunt, Curious, Sleeping,
                    SmirkReaction, AngrySmoke, Dizzy, Facepalm, Grace, Knockout, Lovely, MindBlown, Nauseous,
                    Nope, Ok, Prank, Quiet, Shocked, Stop, TauntLaugh, SmirkLaugh)

} // namespace Vorsk::Shared
