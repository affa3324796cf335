#pragma once

#include "app/PlayedGame.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventTutorialView.h"
#include "events/ladder/RewardPanelView.h"
#include "people/SaveLureManager.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/WorldScene.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

namespace Vorsk::World
{

// A player in whose yard pets are fed.
struct FeedingPlayer
{
    explicit FeedingPlayer(int level = 30)
    {
        Game.GivePet();
        Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(level);
        Game.Get<Shared::WorldEventManager>().UpdateParticipations();
    }

    WorldScene* Scene() { return dynamic_cast<WorldScene*>(Game.Root->Scenes().Scene()); }
    template <class T>
    T& Get()
    {
        return Scene()->Services().Get<T>();
    }
    Shared::SaveLureManager& Yard() { return Game.Get<Shared::SaveLureManager>(); }

    // The next player of that team whom nobody has met.
    Shared::Online::UserProfile Owner(Shared::Online::PetType type)
    {
        return Game.Get<Shared::IUserProfileManager>().RandomUserProfile(
            type, -1000 * ++_owners - static_cast<std::int64_t>(type));
    }
    // They have come and eaten up.
    void FillYard(int saved, int lured)
    {
        const auto finish = [this](const Shared::PetCaptureResult& captured)
        {
            for (int portion = 0; portion < captured.CollectedPet->StartFoodAmount; ++portion)
                Yard().Progress();
        };
        for (; saved > 0; --saved)
            finish(Yard().TrySavePet(Owner(Shared::Online::PetType::Cat), 1));
        for (; lured > 0; --lured)
            finish(Yard().TryLurePet(Owner(Shared::Online::PetType::Dog), 1));
    }

    // Ends as soon as the cover goes.
    void ComeHome(Shared::GameToWorldContext level = {})
    {
        auto& won = Game.Get<Shared::IMutableStorage<Shared::GameToWorldContext>>();
        won.Data() = level.CompletedLevel ? level : Shared::GameToWorldContext{};
        won.Save();
        const WorldScene* before = Scene();
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(
            std::make_shared<Shared::GameToWorldContext>(std::move(level))));
        EXPECT_TRUE(Game.StepUntil(
            [&] {
                return Scene() && Scene() != before && !Game.Get<Shared::LoadingScreen>().Owner().IsActive();
            }));
    }
    // From a level that was played for somebody's pet, or for none.
    void Win(std::optional<Shared::Online::UserProfile> target = {}, std::int32_t multiplier = 1)
    {
        const bool isLure = target && target->pet->type == Shared::Online::PetType::Dog;
        ComeHome({.Empty = false,
                  .CompletedLevel = true,
                  .Multiplier = multiplier,
                  .SaveLureTarget = std::move(target),
                  .PetModeType = isLure ? Switcher::ZandorModeType::Lure : Switcher::ZandorModeType::Save});
    }

    void Tap()
    {
        const Engine::Vec2f middle = Game.Root->Stage().Screen.Size * 0.5f;
        Game.Touch(middle, middle);
    }
    // With a tap for whatever waits for one.
    bool WatchUntil(const std::function<bool()>& condition)
    {
        int frame = 0;
        return Game.StepUntil(
            [&]
            {
                if (WaitsForTap() && ++frame % 60 == 0)
                    Tap();
                return condition();
            });
    }
    // All that there is to see.
    void Watch()
    {
        int quiet = 0;
        EXPECT_TRUE(WatchUntil(
            [&]
            {
                quiet = Get<Shared::WorldInputToggler>().IsAnythingLocked() || WaitsForTap() ? 0 : quiet + 1;
                return quiet > 240;
            }));
    }

    Shared::PlayedGame Game;

private:
    bool WaitsForTap()
    {
        const auto isShown = [this]<class View>(const View*)
        {
            const auto* view = Game.Root->Stage().Root().FindInTree<View>();
            return view && view->Owner().IsActive();
        };
        return isShown(static_cast<Shared::RewardPanelView*>(nullptr)) ||
               isShown(static_cast<Shared::EventTutorialView*>(nullptr));
    }

    std::int64_t _owners = 1;
};

} // namespace Vorsk::World
