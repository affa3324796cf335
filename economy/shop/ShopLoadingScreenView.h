#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetColorPattern.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <optional>

namespace Vorsk::Shared
{

class PetFactory;

// Covers the screen while the store works: shop/ShopLoadingScreen. A store may take hours, so after a while
// the player can go on without it.
class ShopLoadingScreenView : public Engine::Component
{
public:
    Engine::Ref<PetColorPattern> cat;
    Engine::Ref<PetColorPattern> dog;
    Engine::Ref<ButtonView> leaveButton;
    float SecondsBeforeLeaving = 8;

    // With the player's pet, if he has one.
    void Show(const std::optional<Online::PlayerPet>& pet);
    void Hide();

    // The player doesn't want to wait any longer.
    Engine::Event<> OnLeaveClicked;

    void Construct(const PetFactory& pets) { _pets = &pets; }
    void OnCreate() override;

private:
    Engine::Task<> OfferToLeaveAsync();

    const PetFactory* _pets = nullptr;
    Engine::Connection _clicked;
    Engine::TaskScope _wait;
};
BOOST_DESCRIBE_STRUCT(ShopLoadingScreenView, (), (cat, dog, leaveButton, SecondsBeforeLeaving))

} // namespace Vorsk::Shared
