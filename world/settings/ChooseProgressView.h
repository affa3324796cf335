#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "online/SignInRecords.h"
#include "ui/controls/ButtonView.h"
#include "ui/screen/LazyPrefab.h"
#include "world/settings/ChooseProgressViewHolder.h"

#include <boost/describe/class.hpp>

#include <array>
#include <cstdint>

namespace Vorsk::Shared
{
class Popup;
}

namespace Vorsk::World
{

// Asks which of two accounts the player goes on with: settings/ChooseProgress.
class ChooseProgressView : public Engine::Component
{
public:
    Engine::Ref<Shared::ButtonView> confirmButton;
    Engine::Ref<Shared::ButtonView> infoButton;
    Engine::Ref<ChooseProgressViewHolder> local;
    Engine::Ref<ChooseProgressViewHolder> remote;
    Engine::Ref<Shared::LazyPrefab> infoPopupPrefab;

    // Suggests the one with more progress.
    void SetData(const Shared::Online::ProfileSummary& localSummary,
                 const Shared::Online::ProfileSummary& remoteSummary);
    // Answers the user whom the player has chosen. It stays, and waits, until it is hidden.
    Engine::Task<std::int64_t> Show();
    void Hide();

    void OnCreate() override;

private:
    void Select(bool isLocal);
    Engine::Task<> ShowInfoAsync();

    Engine::Ref<Shared::Popup> _popup;
    std::int64_t _localId = 0;
    std::int64_t _remoteId = 0;
    std::int64_t _selectedId = -1;
    std::array<Engine::Connection, 3> _clicks;
};
BOOST_DESCRIBE_STRUCT(ChooseProgressView, (), (confirmButton, infoButton, local, remote, infoPopupPrefab))

} // namespace Vorsk::World
