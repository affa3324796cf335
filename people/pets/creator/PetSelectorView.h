#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Particles.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetFactory.h"
#include "people/pets/PetView.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

// A dog and a cat on pedestals in the world, one of which the player takes: people/pets/PetSelector.
class PetSelectorView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> _dogPedestal;
    Engine::Ref<Engine::Object> _catPedestal;
    Engine::Ref<Engine::Object> _checkBoxDog;
    Engine::Ref<Engine::Object> _checkBoxCat;
    Engine::Ref<Engine::Object> _view; // all of it
    Engine::Ref<Engine::Object> _dogTransform;
    Engine::Ref<Engine::Object> _catTransform;
    Engine::Ref<Engine::ParticleSystem> _scraps; // fly when a pet changes its coat

    void CreateView(const Online::PlayerPet& dog, const Online::PlayerPet& cat);
    bool HasPets() const { return _dog && _cat; }

    Engine::Task<> ShowAsync() { return Run(AppearAsync()); }
    void Hide();
    void SelectPet(Online::PetType type);
    // The chosen one comes to the middle, the other one leaves.
    void HighlightSelectedPet();
    // Both are there again, and none is chosen.
    void ResetView();
    void SetColorAndPatternToSelectedPet(std::int64_t colorId, std::int64_t patternId);

    void HideCat();
    void HideDog();
    void ShowCat();
    void ShowDog();
    void CenterCat();

    void Construct(const PetFactory& petFactory) { _petFactory = &petFactory; }
    void OnCreate() override;

private:
    // Where a pedestal stands, and where nobody sees it.
    struct Place
    {
        Engine::Vec3f OriginalPosition;
        Engine::Vec3f OriginalScale;
        Engine::Vec3f OffscreenPosition;
    };

    static Place PlaceOf(const Engine::Object& pedestal, float offscreenX);
    static void Leave(Engine::Object& pedestal, const Place& place);
    static void Return(Engine::Object& pedestal, const Place& place);
    Engine::Task<> AppearAsync();

    const PetFactory* _petFactory = nullptr;
    Place _catPlace;
    Place _dogPlace;
    Online::PetType _selectedPet = Online::PetType::NotChosen;
    Engine::Ref<PetView> _selectedPetView;
    Engine::Ref<PetView> _dog;
    Engine::Ref<PetView> _cat;
};
BOOST_DESCRIBE_STRUCT(PetSelectorView, (),
                      (_dogPedestal, _catPedestal, _checkBoxDog, _checkBoxCat, _view, _dogTransform,
                       _catTransform, _scraps))

} // namespace Vorsk::Shared
