/*
 * Builds the news rows once at the start and afterwards just renews their ages. OnStart filters
 * the alerts and turns them round, PopulateAlerts makes a hidden row for each, FillAsync looks up
 * the two profiles, and PopulateAlert fills and shows the row. The rows wait for their profiles
 * independently of each other, so they may appear in another order than they stand in.
 */
#include "world/screens/AlertScreenView.h"

#include "core/DateTimeProvider.h"
#include "engine/base/Record.h"
#include "engine/stage/Stage.h"
#include "people/AlertManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/screen/ExtensionMethods.h"
#include "world/screens/AlertNews.h"

namespace Vorsk::World
{

using Shared::Online::UserProfile;

void AlertScreenView::OnStart()
{
    std::vector<Shared::AlertData> alerts = _alerts->Alerts();
    // Those of a newer version wait until it is back.
    std::erase_if(alerts, [](const auto& alert) { return Engine::EnumName(alert.type).empty(); });
    noAlerts->SetActive(alerts.empty());
    // The reversed copy makes the row of the last alert first: a list of A, B, C gives the rows C,
    // B, A.
    Start(PopulateAlerts({alerts.rbegin(), alerts.rend()}));
}

// The player may look in again hours later.
void AlertScreenView::OnUpdate()
{
    for (const auto& row : _rows)
        row->timeText->Content = Shared::ToAgoString(_dates->UtcNow() - row->HappenedAt);
}

// One a frame, so that the page doesn't stumble on its way in.
Engine::Task<> AlertScreenView::PopulateAlerts(std::vector<Shared::AlertData> alerts)
{
    for (const Shared::AlertData& alert : alerts)
    {
        auto& row = Stage().Instantiate(alertItemView, *scrollTransform).Get<AlertItemView>();
        row.Owner().SetActive(false);
        Start(FillAsync(row, alert));
        co_await Clock().NextFrame();
    }
}

// A row keeps its place until its players are known.
Engine::Task<> AlertScreenView::FillAsync(Engine::Ref<AlertItemView> row, Shared::AlertData alert)
{
    auto from = FindAsync(alert.fromId);
    auto to = FindAsync(alert.toId);
    const std::optional<UserProfile> sender = co_await std::move(from);
    const std::optional<UserProfile> receiver = co_await std::move(to);
    // If either profile is missing, the row stays hidden and never gets into _rows, so OnUpdate
    // doesn't touch it.
    if (sender && receiver)
        PopulateAlert(*row, alert, *sender, *receiver);
}

Engine::Task<std::optional<UserProfile>> AlertScreenView::FindAsync(std::int64_t userId)
{
    // Until the first sign-in the player had no id.
    if (userId == 0 || userId == _profiles->LocalUserId())
        co_return _profiles->PlayerUserProfile();
    co_return co_await _profiles->FindUserProfile(userId)->Result();
}

void AlertScreenView::PopulateAlert(AlertItemView& row, const Shared::AlertData& alert,
                                    const UserProfile& from, const UserProfile& to)
{
    const AlertNews news = NewsOf(alert.type, from, to, _profiles->PlayerUserProfile(), *_sprites);
    row.Owner().SetActive(true);
    row.HappenedAt = alert.time;
    // Added together with HappenedAt, so that OnUpdate never computes an age for a row without its
    // time.
    _rows.emplace_back(row);
    row.bodyText->Content = _texts->GetMetaString(news.Key, news.Arguments);
    row.iconImg->Picture = news.Icon;
    if (news.Look == AlertLook::Friendly)
        row.SwapToFriendly();
    else if (news.Look == AlertLook::EndOfContent)
        row.SwapToEndOfContent();
    if (Shared::HasSetupProfile(&news.About))
    {
        row.avatarImg->SetEnabled(false);
        _avatars->GetAvatarViewUI(news.About.avatar, row.avatarContainer->Owner())
            .FreezeAtFirstFrameOfIdleAnimation();
    }
    // The profile is copied into the listener, because news.About refers to a local of FillAsync,
    // which is gone by the time of a later touch.
    _clicks.push_back(row.button->AddListener([this, about = news.About] { OnAlertClicked.Raise(about); }));
}

} // namespace Vorsk::World
