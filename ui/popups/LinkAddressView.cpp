#include "ui/popups/LinkAddressView.h"

#include "engine/base/Application.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "ui/popups/Popup.h"
#include "ui/popups/StatusPopupView.h"

#include <chrono>
#include <string_view>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

constexpr std::chrono::seconds patience{2};

// Empty for links that only programs understand.
std::string AddressOf(const std::string& link)
{
    constexpr std::string_view letter = "mailto:";
    if (link.starts_with(letter))
        return link.substr(letter.size(), link.find('?') - letter.size());
    return link.starts_with("http") ? link : "";
}

} // namespace

void LinkAddressView::OnCreate()
{
    _opened = _application->LinkOpened.Connect([this](const std::string& link) { Await(link); });
    _focusChanged = Stage().Screen.FocusChanged.Connect([this](bool hasFocus) { OnFocusChanged(hasFocus); });
}

void LinkAddressView::Await(const std::string& link)
{
    _waiting.End();
    if (std::string address = AddressOf(link); !address.empty())
        _waiting.Start(ShowSoonAsync(std::move(address)));
}

Engine::Task<> LinkAddressView::ShowSoonAsync(std::string address)
{
    co_await Clock().DelayAsync(patience);
    Owner().Get<Popup>().ShowInFront();
    co_await Owner().Get<StatusPopupView>().Show(
        Engine::LocalizedString{.Key = "Link_Address", .Arguments = {std::move(address)}});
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
