/*
 * Draws one lane of the hurdle race and moves its pet along it. Setup fills the lane from a
 * profile and a score, puts the pet where that score belongs and remembers its skeleton; AnimateIn
 * then takes that spot as the goal of the run, so it needs a Setup before it. The two placement
 * methods put a mark on top of this, and Toggle clears both marks. A lane is reused for other
 * racers, which is why old children and running tweens are removed first.
 */
#include "events/races/AgilityLeaderboardItemView.h"

#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/screen/ExtensionMethods.h"

#include <algorithm>
#include <iterator>

namespace Vorsk::Shared
{

namespace
{

// Where the face waits until its pet has arrived, and where it stays.
constexpr Engine::Vec3f hiddenProfile{-220, 0, 0};
constexpr Engine::Vec3f shownProfile{180, 0, 0};
constexpr float profileSeconds = 0.35f;

constexpr int mostHurdles = 50; // a lane has no room for more, whatever the server asks for

constexpr const char* badgeAnimationKeyIn = "RacePositionBadgeIN";
constexpr const char* badgeAnimationKeyLoop = "RacePositionBadgeLoop";

Engine::Task<> ShowBadgeAsync(Engine::ClipPlayer& badge)
{
    // The loop starts only when waiting for the first clip yields true; otherwise the badge is
    // left alone.
    if (co_await badge.PlayAndWaitAsync(badgeAnimationKeyIn))
        badge.Play(badgeAnimationKeyLoop);
}

} // namespace

void AgilityLeaderboardItemView::Toggle(bool isRacing)
{
    petMoveContainer->SetActive(isRacing);
    profileBgContainer->SetActive(isRacing);
    ownBackground->SetActive(false);
    if (hurdles)
        hurdles->SetActive(isRacing);
    // Both marks go even when someone races here, so a new racer does not inherit the place of the
    // last one.
    placementIcon->Owner().SetActive(false);
    DisableFinalPlacement();
}

void AgilityLeaderboardItemView::SwapBackground(bool isDark)
{
    fullGrassBackground->Picture = isDark ? backgroundDark : backgroundLight;
}

// Those that he has jumped are out of the way.
void AgilityLeaderboardItemView::SetupHurdles(int levelsCompleted, int maxLevels)
{
    // New hurdles are copies of the first child, so the row needs at least one to begin with.
    // Surplus ones are hidden below, not destroyed, and serve again in a longer race.
    while (std::ssize(hurdles->Children()) < maxLevels)
        Stage().Instantiate(*hurdles->Children().front(), *hurdles);
    // With 5 levels of which 2 are done, places 0 to 4 are active, but the first child of places 0
    // and 1 is hidden; places from 5 on are off altogether.
    for (int level = 0; const auto& place : hurdles->Children())
    {
        place->SetActive(level < maxLevels);
        place->Children().front()->SetActive(level >= levelsCompleted);
        ++level;
    }
}

void AgilityLeaderboardItemView::Setup(int levelsCompleted, int maxLevels, const Online::UserProfile& profile)
{
    const bool isSelf = profile.id == _profiles->LocalUserId();
    Toggle(true);
    ownBackground->SetActive(isSelf);

    // Short races switch one level before the end, longer ones four: with 6 levels from 5 on, with
    // 10 levels from 6 on. Once finished, neither label is shown.
    const bool isNearFinish = levelsCompleted >= (maxLevels < 7 ? maxLevels - 1 : maxLevels - 4);
    const bool hasFinished = levelsCompleted >= maxLevels;
    amountGo->SetActive(!isNearFinish && !hasFinished);
    amount2Go->SetActive(isNearFinish && !hasFinished);
    amount->Content = amount2->Content = std::to_string(levelsCompleted);

    if (hurdles)
        SetupHurdles(levelsCompleted, std::min(maxLevels, mostHurdles));

    profileHook->DestroyChildren();
    _avatars->GetAvatarViewUI(profile.avatar, *profileHook).DisableRaycast();
    petHolder->DestroyChildren();
    Engine::Object& pet = *_pets->GetUIPet(*profile.pet, *petHolder);
    pet.Get<Engine::Rect>().Stretch();
    // AnimateIn and Pet() use this skeleton, so it has to be replaced together with the pet that
    // was just destroyed.
    _pet = pet.GetInTree<Engine::Skeleton>();
    // Undoes the mirroring by SetupFinalPlacement.
    petHolder->LocalScale = {1, 1, 1};
    SetupPetParentPosition(levelsCompleted, maxLevels);

    const auto& team = TeamOf(profile) == TeamOf(_profiles->PlayerUserProfile()) ? blueMat : redMat;
    profileBorder->Coloring = flagBorder->Coloring = isSelf ? greenMat : team;
    badgeIcon->Picture = badgeIcon2->Picture = isSelf ? selfBadge : otherBadge;
    if (flagImage)
        flagImage->Picture = GetFlagSprite(*_assets, profile.country);
}

void AgilityLeaderboardItemView::SetupPetParentPosition(int activeScore, int raceMaxScore)
{
    // Whoever ran here before has arrived.
    Engine::KillTweens(*petHolderParent);
    // A tween left over from AnimateIn would go on writing the position and override the one set
    // here.
    Engine::KillTweens(*profileBg);
    profileBg->LocalPosition = shownProfile;

    const float way = petHolderParent->Parent()->Get<Engine::Rect>().Width();
    const int levels = std::max(raceMaxScore, 1);
    // On a way of 600 with 10 levels, a score of 3 gives 180. Scores below 0 or above the last
    // level are held at the ends of the lane.
    petHolderParent->LocalPosition = {
        way / static_cast<float>(levels) * static_cast<float>(std::clamp(activeScore, 0, levels)), 0, 0};
}

void AgilityLeaderboardItemView::SetupPlacement(int placement)
{
    DisableFinalPlacement();
    const bool hasIcon = placement >= 0 && placement < std::ssize(placementSpriteIcons);
    placementIcon->Owner().SetActive(hasIcon);
    if (hasIcon)
        placementIcon->Picture = placementSpriteIcons[static_cast<std::size_t>(placement)];
}

void AgilityLeaderboardItemView::SetupFinalPlacement(int placement)
{
    // The final badge replaces the small icon. Unlike SetupPlacement, this needs a place that has
    // a picture, so -1 must not get here.
    placementIcon->Owner().SetActive(false);
    petHolder->LocalScale = {-1, 1, 1}; // the pet looks back at the others
    badgeAnimation->Owner().SetActive(true);
    badgeImage->Picture = placementSpriteIconsUnFilled.at(static_cast<std::size_t>(placement));
    badgeText->Content = std::to_string(placement + 1);
    Start(ShowBadgeAsync(*badgeAnimation));
}

Engine::Task<> AgilityLeaderboardItemView::AnimateIn(std::string preIdle, std::string idle, int index)
{
    // Read before the pet is moved to the start, as this position is the only record of where
    // Setup put it.
    const Engine::Vec3f end = petHolderParent->LocalPosition;
    petHolderParent->SetWorldPosition(startPosition->WorldPosition());
    profileBg->LocalPosition = hiddenProfile;
    _pet->Play(runningAnimation, true);
    // With the default values, index 3 waits 400 + 3 * 100 = 700 milliseconds, which is 0.7
    // seconds after the division.
    const float delay = baseAnimationDelay + static_cast<float>(index) * animationOffset;
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(delay / 1000));
    co_await Engine::MoveTo(*petHolderParent, end, tweenDuration / 1000).Ease(Engine::Ease::Linear);
    // Not awaited, so the clips below begin while the face is still sliding in.
    Engine::MoveTo(*profileBg, shownProfile, profileSeconds);
    if (!preIdle.empty())
        co_await _pet->PlayAndWaitAsync(preIdle);
    _pet->Play(idle, true);
}

} // namespace Vorsk::Shared
