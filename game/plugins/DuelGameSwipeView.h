/*
 * Declares the banner that opens and closes a duel, with its start, win and loss parts under one
 * component. The caller first sets up a part, then activates the banner's object and plays a clip.
 * The clip methods return nothing to wait for, so the caller times the steps itself; the head's
 * flight is the exception and comes back as a task.
 */
#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "game/hud/GameAvatarContainerView.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{
class IUserProfileManager;
class LocalizationUtil;
struct UISpriteLookup;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

// The banner of a duel, which tells against whom it is and who has won: events/DuelBanner.
class DuelGameSwipeView : public Engine::Component
{
public:
    Engine::Ref<GameAvatarContainerView> avatarContainerView;
    // Belongs to the loss: SetupLoseSwipeData fills it and the taunt animates it. The flight moves
    // avatarContainerView instead.
    Engine::Ref<GameAvatarContainerView> duelLostAvatarContainerView;
    Engine::Ref<Engine::Text> duelMainDescription;
    Engine::Ref<Engine::Text> loseDescription;
    Engine::Ref<Engine::Text> playerName;
    Engine::Ref<Engine::ClipPlayer> anim;
    // Of these three parents, the setup methods leave one active.
    Engine::Ref<Engine::Object> startParent;
    Engine::Ref<Engine::Object> winParent;
    Engine::Ref<Engine::Object> loseParent;
    Engine::Ref<Engine::Image> petTeamIcon;

    // The player is to win within so many moves.
    void SetupSwipeData(const Shared::Online::UserProfile& opponent, int moves);
    // Fills in nothing: the win part is shown just as it stands in the scene.
    void SetupWinSwipeData() { ShowOnly(*winParent); }
    void SetupLoseSwipeData(const Shared::Online::UserProfile& opponent);

    void PlayIntro() { anim->Play("DuelSwipe_IN"); }
    void PlayWon() { anim->Play("Duel_Won"); }
    void PlayLost() { anim->Play("Duel_Lost"); }
    // Closes both the introduction and the win; a loss has its own outro.
    void PlayOutro() { anim->Play("Swipe_OUT"); }
    void PlayDuelLostOutro() { anim->Play("Duel_Lost_OUT"); }
    void PlayDuelLostTaunt();
    // The opponent leaves the banner for that place. Ends when he is there and can be replaced.
    Engine::Task<> PlayHeadIntroAnimation(const Engine::Rect& targetPoint);

    // Keeps addresses, so the services have to outlive the banner. The setups for start and loss
    // read them without a null test.
    void Construct(const Shared::IUserProfileManager& profiles, const Shared::UISpriteLookup& sprites,
                   const Shared::LocalizationUtil& texts)
    {
        _profiles = &profiles;
        _sprites = &sprites;
        _texts = &texts;
    }

private:
    void ShowOnly(const Engine::Object& part);

    const Shared::IUserProfileManager* _profiles = nullptr;
    const Shared::UISpriteLookup* _sprites = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
};
BOOST_DESCRIBE_STRUCT(DuelGameSwipeView, (),
                      (avatarContainerView, duelLostAvatarContainerView, duelMainDescription, loseDescription,
                       playerName, anim, startParent, winParent, loseParent, petTeamIcon))

} // namespace Vorsk::Game
