/*
 * Runs the party as one coroutine: the card comes in, the pets appear and cheer, their owners may
 * follow, and a tap on the last page ends it. Person i in the list has place i on both pages,
 * which is why the list is cut to the shorter one. Taps on a request button leave through
 * OnRequestClicked, and the answer comes back through SetFriendship, which may happen while the
 * page is open.
 */
#include "people/social/ThankYouCardView.h"

#include "core/Debug.h"
#include "core/audio/AudioService.h"
#include "people/pets/PetAnimator.h"
#include "ui/screen/FastForward.h"

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Audio::AudioEvents;
using Online::PetType;

// Whatever isn't a cat gets the dog, also a type that hasn't been chosen.
PetColorPattern& ThankYouPetContainerView::Figure(PetType type) const
{
    return type == PetType::Cat ? *catColorPattern : *dogColorPattern;
}

void ThankYouPetContainerView::HideContainer()
{
    // The page's clip starts from this size, and a place without a pet stays hidden.
    Owner().LocalScale = {0, 0, 1};
    Owner().SetActive(false);
}

void ThankYouPetContainerView::ShowPet(const Online::PlayerPet& pet)
{
    petLabel->Content = pet.name.value_or("");
    // Cheer and the choice of sound go by this, so ShowPet has to come before them.
    _activePetType = pet.type;
    for (const auto& figure : {dogColorPattern, catColorPattern})
        figure->Owner().SetActive(figure == &Figure(pet.type));
    Figure(pet.type).SetColorAndPattern(pet.colorId, pet.patternId);
    Owner().SetActive(true);
}

void ThankYouPetContainerView::Cheer()
{
    Figure(_activePetType).Owner().Get<PetAnimator>().SetTrigger(PetAnimationTrigger::Cheer);
}

void ThankYouCardSocialSlotWithButtonView::SetFriendship(Friendship friendship)
{
    // Each bond shows one of the four parts, and None shows none.
    button->Owner().SetActive(friendship == Friendship::CanBeAsked);
    requestCheckmark->SetActive(friendship == Friendship::Asked);
    requestFailed->SetActive(friendship == Friendship::Failed);
    alreadyFriendsText->SetActive(friendship == Friendship::Friend);
}

Engine::Task<> ThankYouCardView::CelebrateAsync(PetType selfPetType, std::vector<ThankfulPlayer> helped,
                                                bool showPlayers)
{
    // With 5 pet places and 4 player slots, 4 can be thanked. The list is the coroutine's own
    // copy, so cutting it doesn't touch the caller's, and it lasts through the waits below.
    const std::size_t places = std::min(petContainers.size(), playerSlots.size());
    if (helped.size() > places)
    {
        Debug::LogError("More than possible amount of user sent to thank you card.");
        helped.erase(helped.begin() + static_cast<std::ptrdiff_t>(places), helped.end());
    }
    // An earlier party may have left these on; they go off before the card is seen.
    for (Engine::Object* later : {&petsView->Owner(), &playersView->Owner(), &petsHideButton->Owner(),
                                  &playersHideButton->Owner(), tapToContinueText.Get()})
        later->SetActive(false);
    Owner().SetActive(true);
    // One person who can be asked is enough, and then all are introduced, friends too. If
    // everybody is a friend or already asked, the pets' page is the last.
    const bool isAnybodyNew = std::ranges::any_of(helped, [](const ThankfulPlayer& player)
                                                  { return player.Bond == Friendship::CanBeAsked; });
    const bool introducesPlayers = showPlayers && isAnybodyNew;
    {
        // The outer braces bound the cheering: it lasts until the last page has gone and is over
        // before the card leaves.
        _audio->PlayEvent(AudioEvents::ThankYouScreenCheers);
        const DeferredAction quiet([this] { _audio->StopEvent(AudioEvents::ThankYouScreenCheers); });
        {
            // The inner braces bound the hurrying: it covers the card's entrance and the pets, but
            // not the players' page.
            const DeferredAction hurry = _fastForward->Allow();
            co_await thankYouCardAnimation->PlayAndWaitAsync("In");
            co_await ShowPetsAsync(helped);
            co_await Clock().DelayAsync(1s);
            if (introducesPlayers)
            {
                // With the second above, the pets stay for 1.75 seconds before their owners take
                // over.
                co_await Clock().DelayAsync(750ms);
                co_await HideAsync(*petsView);
            }
        }
        if (introducesPlayers)
            co_await ShowPlayersAsync(selfPetType, helped); // who still taps would close it unseen
        co_await (introducesPlayers ? LingerAsync(*playersView, *playersHideButton)
                                    : LingerAsync(*petsView, *petsHideButton));
    }
    co_await thankYouCardAnimation->PlayAndWaitAsync("Out");
    Owner().SetActive(false);
}

Engine::Task<> ThankYouCardView::ShowPetsAsync(const std::vector<ThankfulPlayer>& helped)
{
    // There may have been more pets last time.
    for (const auto& place : petContainers)
        place->HideContainer();
    petsTopRow->SetActive(helped.size() > 2);
    // Who has no pet gets a default one, so that the places still match the list.
    for (std::size_t i = 0; i < helped.size(); ++i)
        petContainers[i]->ShowPet(helped[i].Profile.pet.value_or(Online::PlayerPet{}));
    petsView->Owner().SetActive(true);
    co_await petsView->PlayAndWaitAsync("In");
    // They cheer once the page is in, all in the same moment and each with its own sound.
    for (std::size_t i = 0; i < helped.size(); ++i)
    {
        petContainers[i]->Cheer();
        _audio->PlayEvent(petContainers[i]->ActivePetType() == PetType::Cat
                              ? AudioEvents::PetSelectedHomeCat
                              : AudioEvents::PetSelectedHomeDog);
    }
}

Engine::Task<> ThankYouCardView::ShowPlayersAsync(PetType selfPetType,
                                                  const std::vector<ThankfulPlayer>& helped)
{
    // Drops the last party's listeners, so that a button doesn't also ask for the player it showed
    // then.
    _requests.clear();
    for (const auto& slot : playerSlots)
        slot->Owner().SetActive(false);
    playersTopRow->SetActive(helped.size() > 2);
    for (std::size_t i = 0; i < helped.size(); ++i)
    {
        ThankYouCardSocialSlotWithButtonView& slot = *playerSlots[i];
        const Online::UserProfile& player = helped[i].Profile;
        slot.slotView->SetContact(selfPetType, player, player.level);
        // SetContact may have left him online, frozen or asleep. Here nobody is marked as online,
        // and everybody with a face moves.
        slot.slotView->SetOnline(false);
        slot.slotView->Express(AvatarViewAnimation::Idle0, true);
        slot.SetFriendship(helped[i].Bond);
        // The listener keeps its own copy of the player, since the list is gone when the party
        // ends.
        _requests.push_back(slot.button->AddListener([this, player] { OnRequestClicked.Raise(player); }));
        slot.Owner().SetActive(true);
    }
    playersView->Owner().SetActive(true);
    co_await playersView->PlayAndWaitAsync("In");
}

Engine::Task<> ThankYouCardView::LingerAsync(Engine::ClipPlayer& page, ButtonView& tap)
{
    // Only now can a tap close the page, when it has fully come in.
    tap.Owner().SetActive(true);
    // Nobody waits for the hint, so the player may tap before it has played out.
    Start(thankYouCardAnimation->PlayAndWaitAsync("Hint"));
    co_await AwaitClick(tap);
    co_await HideAsync(page);
}

Engine::Task<> ThankYouCardView::HideAsync(Engine::ClipPlayer& page)
{
    co_await page.PlayAndWaitAsync("Out");
    page.Owner().SetActive(false);
}

void ThankYouCardView::SetFriendship(std::int64_t userId, Friendship friendship)
{
    // A slot that isn't in use may still hold somebody from before; that does no harm, as
    // ShowPlayersAsync sets the bond anew before it shows a slot.
    for (const auto& slot : playerSlots)
        if (!slot->IsEmpty() && slot->slotView->Profile->id == userId)
            slot->SetFriendship(friendship);
}

} // namespace Vorsk::Shared
