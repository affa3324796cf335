/*
 * Carries the outcome of a won level to the screen that presents it. The caller fills a WonLevel
 * and hands it to Show, which reads it at once and keeps no reference to it. Construct has to come
 * before Show and before any click, since both use the services through plain pointers. Those
 * services must outlive the screen.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "levels/start/PetPanelView.h"
#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>
#include <string>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
class IUserProfileManager;
class LocalizationUtil;
class PetWhereabouts;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

// What the player has won.
struct WonLevel
{
    std::int32_t CoinAmount = 0;
    // Owner of the pet. When this is empty, or the profile has no pet, the player's own pet is
    // shown instead.
    std::optional<Shared::Online::UserProfile> SaveLureTarget = {};
    bool PetEnable = false; // it was about a pet
    // Counts unless EndOfContent is set and there is a target; then the target's id decides.
    Switcher::ZandorModeType PetModeType = Switcher::ZandorModeType::Save;
    // Makes a difference just for the target's pet, because the player's own is set up with this
    // flag on anyway.
    bool DisabledDialog = false;
    bool EndOfContent = false;
    bool WillGainExtraHeart = false; // from the pet's owner
    bool IsRevenge = false;          // on him
};

// The end of a won level, and the way on: game/session/WinScreen.
class WinScreenView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> Title;
    Engine::Ref<Engine::Text> bannerText; // the level
    Engine::Ref<Shared::PetPanelView> petPanel;
    Engine::Ref<Engine::Object> winIcon; // of endless play
    Engine::Ref<Engine::Text> Coins;
    Engine::Ref<Engine::Object> Confetti;
    Engine::Ref<Shared::ButtonView> playButton;
    Engine::Ref<Engine::ClipPlayer> screenAnimation;
    Engine::Asset<Engine::Clip> normalIn;
    Engine::Asset<Engine::Clip> petIn;

    // Once.
    Engine::Event<> OnContinueClicked;

    void SetBannerText(const std::string& text) { bannerText->Content = text; }
    void Show(const WonLevel& level);
    void Hide() { Owner().SetActive(false); }

    void Construct(Dorvik::Events::Meta& meta, const Shared::IUserProfileManager& profiles,
                   const Shared::PetWhereabouts& whereabouts, const Shared::LocalizationUtil& texts)
    {
        _meta = &meta;
        _profiles = &profiles;
        _whereabouts = &whereabouts;
        _texts = &texts;
    }
    void OnCreate() override;

private:
    std::string ChooseTitle(const WonLevel& level) const;
    Switcher::ZandorModeType FindMode(const WonLevel& level) const;
    void ShowPet(const WonLevel& level);
    // Takes two flags by value and not the level, because the coroutine goes on after Show has
    // returned, when the caller's WonLevel may be gone.
    Engine::Task<> PlayAsync(bool withPet, bool withHeart);

    Dorvik::Events::Meta* _meta = nullptr;
    const Shared::IUserProfileManager* _profiles = nullptr;
    const Shared::PetWhereabouts* _whereabouts = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
    Engine::Connection _clicked;
};
// Boost.Describe knows just the members listed here, so one that is left out stays invisible to
// code that walks the description.
BOOST_DESCRIBE_STRUCT(WinScreenView, (),
                      (Title, bannerText, petPanel, winIcon, Coins, Confetti, playButton, screenAnimation,
                       normalIn, petIn))

} // namespace Vorsk::Game
