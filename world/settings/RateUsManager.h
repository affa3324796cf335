#pragma once

#include "engine/base/Task.h"

namespace Vorsk::Core
{
class CurrentApplicationSessionData;
class IDateTimeProvider;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{
template <class T>
class IMutableStorage;
class ILevelProgressionManager;
class LazyPrefabLoader;
struct RateUsData;

namespace Online
{
struct OnlineSettings;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// Who has won a few levels in a row may like to rate the game. Without a store nobody is asked.
class RateUsManager
{
public:
    static constexpr int LevelToShow = 40; // from the next one on

    struct Parties
    {
        Shared::IMutableStorage<Shared::RateUsData>& Storage;
        const Shared::ILevelProgressionManager& Progression;
        const Core::CurrentApplicationSessionData& Run;
        const Core::IDateTimeProvider& Dates;
        const Shared::Online::OnlineSettings& Settings;
        Shared::LazyPrefabLoader& Popups;
    };

    explicit RateUsManager(const Parties& parties)
        : _with(parties)
    {
    }

    bool CheckIfCanShow() const;
    // Ends with the player's answer.
    Engine::Task<> ShowRateUs();

private:
    const Parties _with;
};

} // namespace Vorsk::World
