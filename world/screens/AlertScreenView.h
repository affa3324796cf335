/*
 * Shows alerts as a list of rows and reports through OnAlertClicked whom a touched row is about.
 * Construct has to come before OnStart, which already reads the alerts and starts the tasks that
 * use the other pointers. These tasks end in PopulateAlert, which adds to _rows and _clicks, while
 * OnUpdate goes over _rows.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "online/PlayerRecords.h"
#include "people/AlertData.h"
#include "world/screens/AlertItemView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{
class AlertManager;
class AvatarFactory;
class IUserProfileManager;
class LocalizationUtil;
struct UISpriteLookup;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// What has happened between the player and others, the latest first: home/News. The rows are made when the
// player first looks.
class AlertScreenView : public Engine::Component
{
public:
    Engine::Asset<Engine::Template> alertItemView;
    Engine::Ref<Engine::Object> scrollTransform; // around the rows
    Engine::Ref<Engine::Object> noAlerts;

    // Whom the touched row is about.
    Engine::Event<const Shared::Online::UserProfile&> OnAlertClicked;

    // Keeps nothing but addresses, so whatever is passed must outlive the screen.
    void Construct(const Shared::AlertManager& alerts, Shared::IUserProfileManager& profiles,
                   Shared::AvatarFactory& avatars, const Shared::UISpriteLookup& sprites,
                   const Shared::LocalizationUtil& texts, const Core::IDateTimeProvider& dates)
    {
        _alerts = &alerts;
        _profiles = &profiles;
        _avatars = &avatars;
        _sprites = &sprites;
        _texts = &texts;
        _dates = &dates;
    }
    void OnStart() override;
    void OnUpdate() override;

private:
    // Takes the list by value: the task goes on for a frame per alert, when the vector in OnStart
    // is long gone.
    Engine::Task<> PopulateAlerts(std::vector<Shared::AlertData> alerts);
    // Takes the alert by value too, since the loop of PopulateAlerts may have ended before the
    // profiles come.
    Engine::Task<> FillAsync(Engine::Ref<AlertItemView> row, Shared::AlertData alert);
    // An empty result makes FillAsync leave its row hidden.
    Engine::Task<std::optional<Shared::Online::UserProfile>> FindAsync(std::int64_t userId);
    void PopulateAlert(AlertItemView& row, const Shared::AlertData& alert,
                       const Shared::Online::UserProfile& from, const Shared::Online::UserProfile& to);

    const Shared::AlertManager* _alerts = nullptr;
    Shared::IUserProfileManager* _profiles = nullptr;
    Shared::AvatarFactory* _avatars = nullptr;
    const Shared::UISpriteLookup* _sprites = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
    const Core::IDateTimeProvider* _dates = nullptr;
    // The filled rows, in the order in which their profiles came and not in that of the page.
    std::vector<Engine::Ref<AlertItemView>> _rows;
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(AlertScreenView, (), (alertItemView, scrollTransform, noAlerts))

} // namespace Vorsk::World
