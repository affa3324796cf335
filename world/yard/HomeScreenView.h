#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Vector.h"
#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Engine
{
class Stage;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{
class AvatarFactory;
class EndlessOffersManager;
class ICurrencyInventory;
class ILevelProgressionManager;
class OfferEventIconView;
class PlayButtonView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class SaveToasterView;
class WorldEffectSequencer;

// The play button at home and what stands beside it.
class HomeScreenView
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        Shared::PlayButtonView& PlayButton;
        Shared::OfferEventIconView& EndlessOffersIcon;
        SaveToasterView& SaveToaster;
        WorldEffectSequencer& Effects;
        Audio::IAudioService& Audio;
        Shared::AvatarFactory& Avatars;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::EndlessOffersManager& EndlessOffers;
        const Shared::ICurrencyInventory& Inventory;
        const Core::IDateTimeProvider& Dates;
    };

    explicit HomeScreenView(const Parties& parties)
        : _with(parties)
    {
    }

    // Once it has been shown for the first time.
    Engine::Event<> PlayButtonClicked;
    // For other buttons that lead into the next level.
    void PressPlayButton() { PlayButtonClicked.Raise(); }

    Shared::PlayButtonView& PlayButton() const { return _with.PlayButton; }
    // The player could press it: nothing else is open.
    bool IsFree() const;
    Engine::Task<> Show(bool animate) { return _tasks.Run(ShowAsync(animate)); }
    Engine::Task<> Hide(bool animate) { return _tasks.Run(HideAsync(animate)); }

    // How many times the next level counts.
    std::int32_t ShownMultiplier() const { return _shownMultiplier; }
    void SetupMultiplier(std::int32_t multiplier);
    void IncreaseMultiplier(std::int32_t multiplier);
    Engine::Task<> DecreaseMultiplier(std::int32_t multiplier)
    {
        return _tasks.Run(DecreaseAsync(multiplier));
    }

    void SetPlayButtonVisibleState(bool visible);
    void SetPlayButtonLoadingState();
    void SetPlayButtonLabelState();
    void SetPlayButtonText(const std::string& text);
    void SetupDifficulty(Switcher::LevelDifficulty difficulty, const Switcher::LevelConfigData& config,
                         bool endOfContentStyle);

    // Whose pet the next level is about.
    void ToggleAvatarToaster(const Shared::Online::UserProfile& target,
                             const Shared::Online::UserProfile& self, bool show);

private:
    Engine::Task<> ShowAsync(bool animate);
    Engine::Task<> HideAsync(bool animate);
    Engine::Task<> DecreaseAsync(std::int32_t multiplier);
    // Nothing without a gold rush.
    std::optional<Engine::DateTime> GoldRushBoosterEndTime() const;

    const Parties _with;
    std::int32_t _shownMultiplier = 0;
    bool _isStarted = false;
    Engine::Connection _clicked;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
