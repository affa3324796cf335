/*
 * Stages the celebration of a won level. Initialise chooses the banner text and, on a pet level
 * with a known pet, also the pet, its animal's objects and a bowl. While the timeline plays, its
 * signals call the skip callback and the haptics. Play ends when the timeline does, and Stop gets
 * there early by moving the time to the end.
 */
#include "game/themes/GameCelebration.h"

#include "core/VorskHaptics.h"
#include "game/views/GridItemView.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Game
{

using Shared::Online::PetType;

namespace
{

// A null profile counts as NotChosen, so callers need no check of their own.
PetType PetOf(const Shared::Online::UserProfile* profile)
{
    return profile ? Shared::PetTypeOf(*profile) : PetType::NotChosen;
}

} // namespace

void GameCelebration::OnCreate()
{
    _signals.push_back(_playableDirector->On("AllowSkip",
                                             [this]
                                             {
                                                 // Calling an empty std::function would throw, hence
                                                 // the test.
                                                 if (_allowSkip)
                                                     _allowSkip();
                                             }));
    _signals.push_back(_playableDirector->On("PetasticCallback", [this] { _haptics->MediumHaptic(); }));
}

void GameCelebration::Initialise(const ThemedLevel& level)
{
    _allowSkip = level.AllowSkip;
    if (!text) // not every place has a banner for a pet
        return;
    text->Content = _texts->GetCoreString("Level_Praise");
    const PetType pet = PetOf(level.Target);
    // Passing this test also proves that Target is not null, which the lines below depend on.
    if (!level.Config.ZandorMode || pet == PetType::NotChosen)
        return;
    ToggleAnimal(pet);
    ShowPet(*level.Target->pet);

    const bool isOwn = level.LocalProfile && level.LocalProfile->id == level.Target->id;
    const bool isSaved =
        level.EndOfContent ? isOwn : level.Config.PetModeType == Switcher::ZandorModeType::Save;
    text->Content =
        _texts->GetCoreString(isSaved ? "GameCelebration_PetIsSaved" : "GameCelebration_PetIsGrolted",
                              {level.Target->pet->name.value_or("")});

    const PetType own = PetOf(level.LocalProfile);
    // A player who has not chosen yet counts as the same team and gets the blue bowl. A dog owner
    // who meets a cat gets the red one.
    const bool isSameTeam = own == PetType::NotChosen || own == pet;
    blueBowl->SetActive(isSameTeam);
    redBowl->SetActive(!isSameTeam);
}

void GameCelebration::ShowPet(const Shared::Online::PlayerPet& pet) const
{
    constexpr int beforeBanner = 210;
    const Shared::PetView& view = *_pets->GetWorldPet(pet, *Stand);
    for (Engine::Drawable* part : view.Owner().AllInTree<Engine::Drawable>())
    {
        part->SortingLayer = ParticlesLayer;
        // Added, not assigned, so the parts keep their order among themselves: 0 and 3 become 210
        // and 213.
        part->SortingOrder += beforeBanner;
    }
    view.GetAnimator().SetTrigger(Shared::PetAnimationTrigger::Happy);
}

void GameCelebration::ToggleAnimal(PetType petType)
{
    // Both lists are set on each call, so the other animal goes away. NotChosen hides both.
    for (const auto& part : catObjects)
        part->SetActive(petType == PetType::Cat);
    for (const auto& part : dogObjects)
        part->SetActive(petType == PetType::Dog);
}

Engine::Task<> GameCelebration::PlayToTheEndAsync()
{
    co_await _playableDirector->PlayAndWaitAsync(_playableDirector->Timeline);
    Owner().SetActive(false);
}

void GameCelebration::Stop()
{
    if (_playableDirector->IsPlaying())
        _playableDirector->SetTime(_playableDirector->Duration());
}

} // namespace Vorsk::Game
