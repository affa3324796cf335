/*
 * Shows a hint when a link was opened and the game still has the focus two seconds later.
 * LinkOpened starts the wait, and losing the focus ends it and hides the hint.
 */
#include "ui/popups/LinkAddressView.h"

#include "engine/base/Application.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "ui/popups/Popup.h"
#include "ui/popups/StatusPopupView.h"

#include <chrono>
#include <optional>
#include <string_view>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

constexpr std::chrono::seconds patience{2};

// None for links that only programs understand.
std::optional<Engine::LocalizedString> HintFor(const std::string& link)
{
    constexpr std::string_view letter = "mailto:";
    const bool isLetter = link.starts_with(letter);
    if (!isLetter && !link.starts_with("http"))
        return {};
    // Cuts off what follows the question mark: in mailto:?subject=x it stands at 7, and 7 - 7
    // leaves an empty address. Without one, the count is so large that substr takes the rest.
    std::string address = isLetter ? link.substr(letter.size(), link.find('?') - letter.size()) : link;
    if (address.empty()) // the player chooses whom he invites
        return Engine::LocalizedString{.Key = "Link_Letter"};
    return Engine::LocalizedString{.Key = "Link_Address", .Arguments = {std::move(address)}};
}

} // namespace

void LinkAddressView::OnCreate()
{
    _opened = _application->LinkOpened.Connect([this](const std::string& link) { Await(link); });
    _focusChanged = Stage().Screen.FocusChanged.Connect([this](bool hasFocus) { OnFocusChanged(hasFocus); });
}

void LinkAddressView::Await(const std::string& link)
{
    // Only the latest link counts, and even one without a hint ends the wait for the link before
    // it.
    _waiting.End();
    if (std::optional<Engine::LocalizedString> hint = HintFor(link))
        _waiting.Start(ShowSoonAsync(*std::move(hint)));
}

Engine::Task<> LinkAddressView::ShowSoonAsync(Engine::LocalizedString hint)
{
    co_await Clock().DelayAsync(patience);
    Owner().Get<Popup>().ShowInFront();
    co_await Owner().Get<StatusPopupView>().Show(std::move(hint));
}

// The page has come.
void LinkAddressView::OnFocusChanged(bool hasFocus)
{
    if (hasFocus)
        return;
    _waiting.End();
    Owner().Get<StatusPopupView>().Hide();
}

} // namespace Vorsk::Shared
