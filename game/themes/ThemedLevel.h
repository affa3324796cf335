#pragma once

#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"

#include <functional>

namespace Vorsk::Game
{

// What the scene around a level is told about it. Without a profile the pointers are null.
struct ThemedLevel
{
    const Switcher::LevelConfigData& Config;
    const Shared::Online::UserProfile* Target = nullptr; // whose pet is rescued or lured
    const Shared::Online::UserProfile* LocalProfile = nullptr;
    bool EndOfContent = false;
    bool IsReplay = false;                // without an opening and an end
    bool LessThreat = false;              // the player's first rescue
    std::function<void()> AllowSkip = {}; // called from when on a touch may end the celebration
};

} // namespace Vorsk::Game
