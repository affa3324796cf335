/*
 * Lets the player type a friend's code, which is regrouped at each change, and shows what came of
 * the search as one of three states. Typing runs from the field's event through OnTyped, which may
 * write the field again and so come back to itself. Codes are measured in characters, not bytes,
 * wherever length or caret matters. A found player is drawn by the same slot view as a friend's
 * window.
 */
#include "people/social/SocialSearchView.h"

#include "ui/lookups/LocalizationUtil.h"

#include <boost/locale/encoding_utf.hpp>

namespace Vorsk::Shared
{

namespace
{

// In UTF-8 an accented letter takes two bytes or more; here it counts as one, so that neither
// length nor cut falls inside it.
std::u32string CharactersOf(std::string_view text)
{
    return boost::locale::conv::utf_to_utf<char32_t>(text.data(), text.data() + text.size());
}

} // namespace

void SocialSearchView::OnCreate()
{
    _typed = searchField->Changed.Connect([this](const std::string& text) { OnTyped(text); });
}

std::string SocialSearchView::SearchCode() const
{
    std::string code = searchField->Content();
    std::erase(code, ' ');
    return code;
}

// Calls itself once more when it has set the space.
void SocialSearchView::OnTyped(const std::string& text)
{
    const std::string code = SearchCode();
    // Comes before the early return, so that it follows every change. A ninth letter switches it
    // off until the shortened content passes through here.
    checkmark->SetActive(CharactersOf(code).size() == CodeLength);
    // Formatting twice gives the same text, which ends the second call.
    const std::string formatted = FormatCodeString(code);
    if (formatted == text)
        return;
    // The caret stays beside its letter: the player may be correcting one that was misheard.
    std::u32string before = CharactersOf(text).substr(0, std::size_t(searchField->Caret()));
    std::erase(before, U' ');
    searchField->SetContent(formatted);
    // With "ABCD1" and the caret at its end, 5 letters stand before it; 5 is more than 4, so it
    // goes to 6, behind the 1 of "ABCD 1". After four letters it stays before the space.
    searchField->SetCaret(int(before.size() + (before.size() > CodeLength / 2 ? 1 : 0)));
}

std::string SocialSearchView::FormatCodeString(std::string_view input)
{
    // The space comes only with the fifth letter; after the fourth, it would return each time the
    // player deleted it. The input must have no spaces, as they would count as letters.
    constexpr std::size_t half = CodeLength / 2;
    std::u32string code = CharactersOf(input).substr(0, CodeLength);
    if (code.size() > half)
        code.insert(half, 1, U' ');
    return boost::locale::conv::utf_to_utf<char>(code);
}

void SocialSearchView::SetInvitationCode(const std::string& code)
{
    ownCodeText->Content = code.empty() ? _texts->GetMetaString("Social_CodeComes") : FormatCodeString(code);
    shareButton->SelfButton().IsInteractable = !code.empty();
}

void SocialSearchView::ShowState(const Engine::Object& state)
{
    // The state has to be one of these three, or all go dark.
    for (const auto& one : {emptyState, errorState, foundState})
        one->SetActive(one.Get() == &state);
}

void SocialSearchView::ResetSearchResult(const char* hint)
{
    emptyStateText->String.Key = hint;
    ShowState(*emptyState);
}

void SocialSearchView::ShowSearchError(const char* key)
{
    errorStateText->Content = _texts->GetMetaString(key);
    ShowState(*errorState);
}

void SocialSearchView::ToggleFound(Online::PetType selfPetType, const Online::UserProfile& profile)
{
    ShowState(*foundState);
    slotView->SetContact(selfPetType, profile, profile.level);
    slotView->ToggleUnlocked();
}

void SocialSearchView::ShowFriendship(bool isFriend, bool isAsked)
{
    sendRequestButton->Owner().SetActive(!isFriend && !isAsked);
    sentRequestButton->SetActive(isFriend || isAsked);
    // Friendship goes before a request when both are true.
    sentRequestText->String.Key = isFriend ? "Search_Friends" : "Search_Asked";
}

} // namespace Vorsk::Shared
