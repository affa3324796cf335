/*
 * Fills and shows the card of one player. SetProfile writes what the profile holds and hands team,
 * pet and avatar to three helpers; statistics, offered buttons and the request label come through
 * calls of their own. One view serves many players in turn, so each setter writes both the shown
 * and the hidden case. The avatar view is kept from player to player, while the pet is built anew.
 */
#include "people/cards/PlayerProfileView.h"

#include "core/audio/AudioService.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/Popup.h"
#include "ui/screen/ExtensionMethods.h"

#include <chrono>
#include <string>

namespace Vorsk::Shared
{

using Online::PetType;
using Online::Statistic;
using Online::UserProfile;

namespace
{

// Gives month and year in UTC, with the month padded to two digits: 1614556800000 is the start of
// 1 March 2021 and becomes "03/2021".
std::string MonthOf(std::int64_t unixMilliseconds)
{
    const std::chrono::sys_time<std::chrono::milliseconds> time{std::chrono::milliseconds(unixMilliseconds)};
    // The floor to whole days is needed because year_month_day converts from days only; it rounds
    // down even before 1970.
    const std::chrono::year_month_day day{std::chrono::floor<std::chrono::days>(time)};
    const std::string month = std::to_string(unsigned(day.month()));
    return (month.size() < 2 ? "0" + month : month) + "/" + std::to_string(int(day.year()));
}

} // namespace

// Show and Hide work through the popup fetched here, so this has to run before either of them.
void PlayerProfileView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    _closed = closeButton->AddListener([this] { Hide(); });
}

// Only opens the card with a sound. The content is whatever the setters wrote last.
void PlayerProfileView::Show()
{
    _audio->PlayEvent(Audio::AudioEvents::PopupOpen);
    _popup->Show();
}

void PlayerProfileView::Hide()
{
    _popup->Hide();
}

void PlayerProfileView::SetProfile(const UserProfile& profile)
{
    // Only the local player can be new: his empty or absent name gives way to the text of
    // Profile_You, while others go through NameOf.
    const bool isNew = profile.id == _profiles->LocalUserId() && profile.name.value_or("").empty();
    playerName->Content = isNew ? _texts->GetSharedString("Profile_You") : NameOf(profile);
    level->Content = std::to_string(profile.level);
    // Zero or less counts as no date; the title then goes too, so that it doesn't stand alone.
    dateText->Content = profile.created > 0 ? MonthOf(profile.created) : ""; // the server says when
    dateTitle->SetActive(profile.created > 0);
    flag->Picture = GetFlagSprite(*_assets, profile.country);
    SetTeam(TeamOf(profile), TeamOf(_profiles->PlayerUserProfile()));
    SetPet(profile);
    SetAvatar(profile);
}

// Colours the card by comparing two teams. With own Cat and type Dog the card is an enemy's:
// enemyColor, material 1, the bait for cats in iconLured and the bait for dogs in iconPetLured.
void PlayerProfileView::SetTeam(PetType type, PetType own)
{
    const bool isEnemy = type != own;
    for (const auto& image : swapImages)
        _swaps->SetupEnemyImage(*image, isEnemy);
    // Top and bottom get the same colour, so the text shows no gradient.
    for (const auto& text : textColorSwaps)
        text->Style.Top = text->Style.Bottom = isEnemy ? enemyColor : selfColor;
    // The lookup must hold two materials, own team first; at() throws if the one asked for is
    // absent.
    profileBg->SetMaterial(_sprites->avatarMats.at(isEnemy ? 1 : 0));
    iconLured->Picture = _sprites->RequestPetBaitIcon(Opposite(type));
    iconPetLured->Picture = _sprites->RequestPetBaitIcon(type);
    petAvatarIcon->Picture = _sprites->RequestPetIcon(type, own);
}

void PlayerProfileView::SetPet(const UserProfile& profile)
{
    const bool hasPet = HasValidPet(&profile);
    for (const auto& part : petParts)
        part->SetActive(hasPet);
    noPet->SetActive(!hasPet);
    petName->Content = hasPet ? profile.pet->name.value_or("") : _texts->GetSharedString("Profile_NoPet");
    // The pet of the player before goes first, or two would stand in the same container.
    if (_pet)
        _pet->Destroy();
    if (hasPet)
        _pet = _pets->GetUIPet(*profile.pet, petContainer->Owner());
    // Fits the pet to the container it was made in.
    if (_pet)
        _pet->Get<Engine::Rect>().Stretch();
}

void PlayerProfileView::SetAvatar(const UserProfile& profile)
{
    const bool hasFace = HasSetupProfile(&profile);
    profilePic->Owner().SetActive(!hasFace);
    avatarPlaceHolder->Owner().SetActive(hasFace);
    // An avatar from an earlier profile stays in _avatar under the hidden placeholder, ready for
    // the next player with a face.
    if (!hasFace)
        return;
    if (_avatar)
        _avatars->UpdateAvatarView(*profile.avatar, *_avatar);
    else
        _avatar = _avatars->GetAvatarViewUI(profile.avatar, avatarPlaceHolder->Owner());
}

// Writes all figures from one set of statistics, so a second call leaves no number of the first.
void PlayerProfileView::UpdateStats(const Online::UserStats& stats)
{
    const auto count = [&](Statistic statistic)
    {
        // A statistic that isn't in the map counts as 0; find leaves the map as it is.
        const auto found = stats.stats.find(statistic);
        return found == stats.stats.end() ? 0 : found->second;
    };
    const auto write = [&](Engine::Text& text, Statistic statistic)
    { text.Content = WithThousandsApart(count(statistic)); };
    // Like write, but the number goes into a translated sentence instead of standing alone.
    const auto tell = [&](Engine::Text& text, const char* key, Statistic statistic)
    { text.Content = _texts->GetMetaString(key, {WithThousandsApart(count(statistic))}); };

    write(*firstTry, Statistic::FirstTry);
    write(*petsSaved, Statistic::PetsSaved);
    write(*petsLured, Statistic::PetsLured);
    tell(*amountOfPetSaved, "Profile_PetSaved", Statistic::OwnPetSaved);
    tell(*amountOfPetLured, "Profile_PetLured", Statistic::OwnPetLured);

    eocStatsHolder->SetActive(count(Statistic::EoCQualified) > 0);
    // One place among the first three is enough: 0, 0 and 2 show eocTopContainer, and 0, 0 and 0
    // show eocNotTopContainer.
    const bool wasOnPodium = count(Statistic::EoCTotalTop1) > 0 || count(Statistic::EoCTotalTop2) > 0 ||
                             count(Statistic::EoCTotalTop3) > 0;
    eocTopContainer->SetActive(wasOnPodium);
    eocNotTopContainer->SetActive(!wasOnPodium);
    tell(*eocTopLipQualifiedText, "Profile_ShowsQualified", Statistic::EoCQualified);
    write(*eocMedalsText, Statistic::EoCTotalMedals);
    write(*eocQualifiedText, Statistic::EoCQualified);
    write(*top1Text, Statistic::EoCTotalTop1);
    write(*top2Text, Statistic::EoCTotalTop2);
    write(*top3Text, Statistic::EoCTotalTop3);
}

void PlayerProfileView::Offer(bool add, bool remove, bool revenge)
{
    const auto offer = [](ButtonView& button, bool isOffered)
    {
        button.Owner().SetActive(isOffered);
        // Made usable again at every offer, so a button that was disabled for one player doesn't
        // stay so for the next.
        button.SelfButton().IsInteractable = true;
    };
    offer(*addButton, add);
    offer(*removeButton, remove);
    offer(*revengeButton, revenge);
    // The row goes when nothing is offered.
    buttons->SetActive(add || remove || revenge);
}

// Needs SetProfile first: before the first profile with a face there is no avatar, and nothing
// happens.
void PlayerProfileView::SetRevengeState(bool revengeTarget)
{
    if (_avatar)
        _avatar->Start(_avatar->PlayAnimationAsync(
            revengeTarget ? AvatarViewAnimation::Angry2 : AvatarViewAnimation::Idle1, true, false));
}

void PlayerProfileView::ToggleFriendRequestSent(bool state)
{
    // Changes the key and not the text; the button itself stays as it is.
    addLabel->String.Key = state ? "Profile_Sent" : "Profile_Add";
}

} // namespace Vorsk::Shared
