#pragma once

#include "core/KeyValueStore.h"

// A level has begun and hasn't been won. It survives the end of the game, so that nobody saves a race by
// closing it.
namespace Vorsk::Shared::EventManagerUtil
{

inline constexpr auto GameLostFlagKey = "GameLostFlagKey";

inline void SetGameLostFlag(Core::IKeyValueStore& preferences)
{
    preferences.SetInt(GameLostFlagKey, 1);
}
inline void ClearGameLostFlag(Core::IKeyValueStore& preferences)
{
    preferences.SetInt(GameLostFlagKey, 0);
}
inline bool GetGameLostFlag(const Core::IKeyValueStore& preferences)
{
    return preferences.GetInt(GameLostFlagKey, 0) == 1;
}

} // namespace Vorsk::Shared::EventManagerUtil
