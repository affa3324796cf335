#pragma once

#include "game/petviews/PetItemView.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <cstdint>

namespace Vorsk::Shared
{
enum class PetAnimationTrigger : std::int32_t;
class PetFactory;
class PetView;
} // namespace Vorsk::Shared

namespace Vorsk::Switcher
{
enum class PetVisualStates : std::int32_t;
}

namespace Vorsk::Game
{

// The pet that is to be saved or lured.
class PlayerPetItemView : public PetItemView
{
public:
    Engine::Ref<Engine::Object> Stand; // where the pet is in its cell: a little back from what stops it

    void Construct(PetBoardView& board, const Shared::PetFactory& pets);
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

    // In good shape, as at the start.
    void Reset();
    // Appears out of a puff, for scenes to which it has fled.
    Engine::Task<> FleeStop();
    Shared::PetView& PetView() const { return *_petView; }

    void OnUpdate() override;

private:
    // The one whom the level is about, or any dog.
    void ChoosePet(const SharedViewContainer& container);
    bool IsAtStart() const;
    void ClearVisualModifier() const;
    void SetVisualState(Switcher::PetVisualStates state, int index);
    void SetTrigger(Shared::PetAnimationTrigger trigger) const;
    void StepDown();
    void Celebrate() const;
    Engine::Task<> FleeStart();

    const Shared::PetFactory* _pets = nullptr;
    Shared::PetView* _petView = nullptr;
    float _back = 0;
    Switcher::PlayerPetSimulationSettings _moves;
    const Switcher::PetCellMoveData* _activeMove = nullptr; // none while it stands
    float _timeElapsed = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerPetItemView, (PetItemView), (Stand))

} // namespace Vorsk::Game
