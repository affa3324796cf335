#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/InputField.h"
#include "engine/stage/interface/Localization.h"
#include "online/PlayerRecords.h"
#include "people/cards/AvatarContainerView.h"
#include "people/social/SocialScreenSlotView.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <string>
#include <string_view>

namespace Vorsk::Shared
{

class LocalizationUtil;

// Where the player reads his code, and looks for a friend by theirs: friends/SearchPage.
class SocialSearchView : public Engine::Component
{
public:
    static constexpr std::size_t CodeLength = 8;

    Engine::Ref<Engine::Text> ownCodeText;
    Engine::Ref<ButtonView> shareButton;
    Engine::Ref<AvatarContainerView> avatarView;
    Engine::Ref<Engine::Text> errorStateText;
    Engine::Ref<Engine::InputField> searchField;
    Engine::Ref<Engine::Object> checkmark; // beside a code that is long enough
    Engine::Ref<ButtonView> searchButton;
    Engine::Ref<Engine::Object> emptyState;
    Engine::Ref<Engine::LocalizedText> emptyStateText;
    Engine::Ref<Engine::Object> errorState;
    Engine::Ref<Engine::Object> foundState;
    Engine::Ref<SocialScreenSlotView> slotView;
    Engine::Ref<ButtonView> sendRequestButton;
    Engine::Ref<Engine::Object> sentRequestButton;
    Engine::Ref<Engine::LocalizedText> sentRequestText;
    Engine::Ref<Engine::Object> history;      // whose pets the player has saved,
    Engine::Ref<Engine::Object> historyEmpty; // or how he gets some

    // As it was typed, without spaces.
    std::string SearchCode() const;
    void ClearInput() { searchField->SetContent({}); }

    // Without a code there is nothing to share.
    void SetInvitationCode(const std::string& code);
    void ResetSearchResult(const char* hint = "Search_Nothing");
    void ShowSearchError(const char* key);
    void ToggleFound(Online::PetType selfPetType, const Online::UserProfile& profile);
    void ShowFriendship(bool isFriend, bool isAsked);

    // ABCD 1234. What comes after is dropped.
    static std::string FormatCodeString(std::string_view input);

    void Construct(const LocalizationUtil& texts) { _texts = &texts; }
    void OnCreate() override;

private:
    void ShowState(const Engine::Object& state);
    void OnTyped(const std::string& text);

    const LocalizationUtil* _texts = nullptr;
    Engine::Connection _typed;
};
BOOST_DESCRIBE_STRUCT(SocialSearchView, (),
                      (ownCodeText, shareButton, avatarView, errorStateText, searchField, checkmark,
                       searchButton, emptyState, emptyStateText, errorState, foundState, slotView,
                       sendRequestButton, sentRequestButton, sentRequestText, history, historyEmpty))

} // namespace Vorsk::Shared
