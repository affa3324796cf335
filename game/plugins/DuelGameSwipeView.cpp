/*
 * Fills and animates the banner of a duel. A setup method first picks one of three parts, for the
 * start, the win or the loss, and then fills in its texts and avatars; the clips are started
 * separately by the caller. The player's profile, the texts and the icons come from the services
 * given to Construct.
 */
#include "game/plugins/DuelGameSwipeView.h"

#include "engine/stage/Tween.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

#include <string>

namespace Vorsk::Game
{

using Shared::Online::PetType;
using Shared::Online::UserProfile;

namespace
{

constexpr AvatarOffsets bannerOffsets{0, 0, -12};

} // namespace

// Compares addresses, so the part has to be one of the three; with another object all three would
// be hidden.
void DuelGameSwipeView::ShowOnly(const Engine::Object& part)
{
    for (const auto& each : {startParent, winParent, loseParent})
        each->SetActive(each.Get() == &part);
}

void DuelGameSwipeView::SetupSwipeData(const UserProfile& opponent, int moves)
{
    ShowOnly(*startParent);
    const UserProfile& player = _profiles->PlayerUserProfile();
    avatarContainerView->SetupAvatarContainer(&opponent, false, &player, bannerOffsets);
    playerName->Content = opponent.name.value_or("");
    duelMainDescription->Content = _texts->GetMetaString("DuelEvent_Swipe_Start", {std::to_string(moves)});
    const PetType own = Shared::TeamOf(player);
    petTeamIcon->Picture = _sprites->RequestPetIcon(Shared::Opposite(own), own);
}

void DuelGameSwipeView::SetupLoseSwipeData(const UserProfile& opponent)
{
    ShowOnly(*loseParent);
    loseDescription->Content = _texts->GetMetaString("DuelEvent_Swipe_Lose", {opponent.name.value_or("")});
    duelLostAvatarContainerView->SetupAvatarContainer(&opponent, false, &_profiles->PlayerUserProfile(),
                                                      bannerOffsets);
}

void DuelGameSwipeView::PlayDuelLostTaunt()
{
    duelLostAvatarContainerView->SetAvatarAnimation(Shared::AvatarViewAnimation::Taunt, false, true);
}

Engine::Task<> DuelGameSwipeView::PlayHeadIntroAnimation(const Engine::Rect& targetPoint)
{
    constexpr float largest = 1.3f; // of its size there
    Engine::Object& head = avatarContainerView->Owner();
    // The head leaves the banner first, so switching the banner off doesn't hide it. Keeping its
    // world place avoids a jump.
    head.SetParent(*Owner().Parent(), Engine::Keep::World);
    const Engine::Vec3f place = targetPoint.Owner().WorldPosition();
    // The x axis arrives a little before y, which bends the path. The scaling takes 0.51 + 0.1 +
    // 0.1 = 0.71 s, so the head has landed before it is switched off.
    Engine::MoveWorldXTo(head, place.x, 0.45f);
    Engine::MoveWorldYTo(head, place.y, 0.51f);
    co_await Engine::Sequence(head)
        .Then(Engine::ScaleTo(head, largest, 0.51f))
        .Wait(0.1f)
        .Then(Engine::ScaleTo(head, 1, 0.1f))
        .Play();
    head.SetActive(false);
}

} // namespace Vorsk::Game
