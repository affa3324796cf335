/*
 * Holds the scene references of one account card and the services that fill it. Construct has to
 * hand over the services before PopulateSummary runs, which follows the pointers without a check.
 * ChooseProgressView owns the decisions: it fills two such cards, listens to their select buttons
 * and switches their marks.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{
class AvatarFactory;
class LocalizationUtil;
class PetFactory;

namespace Online
{
struct ProfileSummary;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// How far the player has come in one of his accounts: settings/Progress.
class ChooseProgressViewHolder : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> playerName;
    Engine::Ref<Engine::Text> petName;
    Engine::Ref<Engine::Text> levelProgress;
    Engine::Ref<Engine::Text> coins;
    // All of these get the same text; an empty list is fine.
    std::vector<Engine::Ref<Engine::Text>> lastSeen;
    Engine::Ref<Engine::Object> avatar;
    Engine::Ref<Engine::Object> petContainer;
    // Not touched in this class. After ChooseProgressView::SetData exactly one of its two cards
    // shows it.
    Engine::Ref<Engine::Object> suggestedTag;
    Engine::Ref<Shared::ButtonView> selectButton;
    Engine::Ref<Engine::Object> activeSelectContainer;
    Engine::Ref<Engine::Object> inactiveSelectContainer;

    void PopulateSummary(const Shared::Online::ProfileSummary& summary);
    // Changes only the look; the chosen id is kept in ChooseProgressView. The two containers are
    // opposites, so one of them is on after each call.
    void SetSelected(bool isSelected)
    {
        activeSelectContainer->SetActive(isSelected);
        inactiveSelectContainer->SetActive(!isSelected);
    }

    void Construct(Shared::AvatarFactory& avatarFactory, const Shared::PetFactory& petFactory,
                   const Shared::LocalizationUtil& texts, const Core::IDateTimeProvider& dates)
    {
        _avatarFactory = &avatarFactory;
        _petFactory = &petFactory;
        _texts = &texts;
        _dates = &dates;
    }

private:
    // These four are borrowed, so the services have to outlive the card.
    Shared::AvatarFactory* _avatarFactory = nullptr;
    const Shared::PetFactory* _petFactory = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
    const Core::IDateTimeProvider* _dates = nullptr;
};
BOOST_DESCRIBE_STRUCT(ChooseProgressViewHolder, (),
                      (playerName, petName, levelProgress, coins, lastSeen, avatar, petContainer,
                       suggestedTag, selectButton, activeSelectContainer, inactiveSelectContainer))

} // namespace Vorsk::World
