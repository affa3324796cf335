/*
 * Sets two account summaries side by side, marks and preselects the one that is further on, and
 * hands the chosen user's id to whoever awaits Show. SetData has to come before Show, because Show
 * returns whatever Select stored last.
 */
#include "world/settings/ChooseProgressView.h"

#include "ui/controls/ButtonLook.h"
#include "ui/popups/Popup.h"
#include "ui/popups/StatusPopupView.h"

#include <utility>

namespace Vorsk::World
{

using Shared::Online::ProfileSummary;

void ChooseProgressView::OnCreate()
{
    _popup = Owner().Get<Shared::Popup>();
    _clicks = {local->selectButton->AddListener([this] { Select(true); }),
               remote->selectButton->AddListener([this] { Select(false); }),
               infoButton->AddListener([this] { Start(ShowInfoAsync()); })};
}

void ChooseProgressView::SetData(const ProfileSummary& localSummary, const ProfileSummary& remoteSummary)
{
    local->PopulateSummary(localSummary);
    remote->PopulateSummary(remoteSummary);
    _localId = localSummary.userId;
    _remoteId = remoteSummary.userId;

    // Pairs compare by level first and by coins only on a tie, so level 12 with 100 coins beats
    // level 11 with 9000. The test is strict: two equal summaries suggest the remote one.
    const auto progress = [](const ProfileSummary& summary)
    { return std::pair(summary.level, summary.coins); };
    const bool isLocalBetter = progress(localSummary) > progress(remoteSummary);
    local->suggestedTag->SetActive(isLocalBetter);
    remote->suggestedTag->SetActive(!isLocalBetter);
    Select(isLocalBetter);
}

void ChooseProgressView::Select(bool isLocal)
{
    _selectedId = isLocal ? _localId : _remoteId;
    local->SetSelected(isLocal);
    remote->SetSelected(!isLocal);
}

Engine::Task<std::int64_t> ChooseProgressView::Show()
{
    auto& look = confirmButton->Owner().Get<Shared::ButtonLook>();
    // An earlier confirmation leaves the button waiting, so that look goes before the popup shows
    // again.
    look.SetWaiting(false);
    _popup->Show();
    co_await AwaitClick(*confirmButton);
    look.SetWaiting(true);
    co_return _selectedId;
}

void ChooseProgressView::Hide()
{
    _popup->Hide();
}

Engine::Task<> ChooseProgressView::ShowInfoAsync()
{
    auto* popup = co_await infoPopupPrefab->LoadAsync<Shared::StatusPopupView>();
    co_await popup->Show();
}

} // namespace Vorsk::World
