#include "world/yard/NextLevelButton.h"

#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "events/EndOfContentManager.h"
#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/start/PlayButtonView.h"
#include "levels/start/PlayPopupController.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaNavigationController.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/OwnHouse.h"

#include <string>

namespace Vorsk::World
{

using Shared::FeatureId;
using Shared::Online::EventId;

void NextLevelButton::Start()
{
    FollowLevel();
    _connections.push_back(_with.Progression.OnLevelProgressionUpdated.Connect([this] { FollowLevel(); }));
    _connections.push_back(_with.Features.OnUnlocksUpdated.Connect([this] { FollowLevel(); }));
    _connections.push_back(_with.Inventory.CurrencyChanged.Connect(
        [this](Shared::Consumable consumable, std::int32_t amount, std::int32_t)
        { CurrencyChanged(consumable, amount); }));
    _connections.push_back(_with.Navigation.OnNavigationFinished.Connect(
        [this](MetaScreenId screen)
        {
            if (screen == MetaScreenId::Home)
                RefreshMultiplier();
        }));
}

void NextLevelButton::FollowLevel()
{
    SetUpPlayButton();
    _levelTask.End();
    _levelTask.Start(FollowLevelAsync());
}

Engine::Task<> NextLevelButton::FollowLevelAsync()
{
    _level.reset();
    if (_with.Progression.HasNextLevel())
        _level = co_await _with.Levels.LoadFromProgressionAsync(_with.Progression.CalculateCurrentLevel());
    SetUpPlayButton();
}

void NextLevelButton::SetUpPlayButton()
{
    SetUpLook();
    _with.HomeScreen.SetupMultiplier(_with.PlayPopup.CollectMultiplier(1)); // its badge matches the look
}

void NextLevelButton::SetUpLook()
{
    const bool waitsForPet = !_with.House.HasPet() && _with.Features.HasUnlocked(FeatureId::Pet, false);
    if (!waitsForPet && _with.EndOfContent.IsInEndOfContent() && !_with.Progression.HasNextLevel())
        return _with.HomeScreen.SetupDifficulty(Switcher::LevelDifficulty::Normal, {}, true);
    _with.HomeScreen.PlayButton().mainText->String = {
        .Key = "PlayPopup_Level", .Arguments = {std::to_string(_with.Progression.CurrentLevel())}};
    if (!waitsForPet && _level && _level->Config)
        _with.HomeScreen.SetupDifficulty(_level->Config->GetDifficultyFromTags(), *_level->Config,
                                         _with.EndOfContent.IsInEndOfContent() && // or he leaves it just now
                                             _with.Events.IsParticipating(EventId::EndOfContent));
}

// A gold rush ends before the player's eyes. The server's copy of the wallet tells of it also when there was
// none.
void NextLevelButton::CurrencyChanged(Shared::Consumable consumable, std::int32_t amount)
{
    if (consumable != Shared::Consumable::SocialBooster2 ||
        _with.Navigation.CurrentScreenId() != MetaScreenId::Home)
        return;
    if (amount != 0)
    {
        if (_goldRush.IsEmpty())
            _goldRush.Start(ShowGoldRushAsync());
        return;
    }
    if (const int multiplier = _with.PlayPopup.CollectMultiplier(1);
        multiplier < _with.HomeScreen.ShownMultiplier())
        _tasks.Start(_with.HomeScreen.DecreaseMultiplier(multiplier));
}

// A gift's own show brings it here, and locks the input meanwhile. There is none when home has opened anew
// since the player asked for the gift, or when he did so on another device.
Engine::Task<> NextLevelButton::ShowGoldRushAsync()
{
    co_await _with.Stage.Clock.WaitUntilAsync([this] { return !_with.Input.IsAnythingLocked(); });
    if (_with.Navigation.CurrentScreenId() == MetaScreenId::Home)
        co_await RefreshMultiplierAsync();
}

Engine::Task<> NextLevelButton::RefreshMultiplierAsync()
{
    const int current = _with.PlayPopup.CollectMultiplier(1);
    const int shown = _with.HomeScreen.ShownMultiplier();
    if (shown > current)
        co_await _with.HomeScreen.DecreaseMultiplier(current);
    else if (shown < current)
    {
        co_await _with.Effects.MultiplierSequence(current);
        _with.HomeScreen.SetupMultiplier(_with.PlayPopup.CollectMultiplier(1)); // it may be over already
    }
    else if (current > 1)
        _with.HomeScreen.SetupMultiplier(current); // a gold rush may last longer than before
}

} // namespace Vorsk::World
