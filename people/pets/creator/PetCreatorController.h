#pragma once

#include "engine/base/Completion.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Vector.h"
#include "engine/stage/Ref.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class Camera;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
class Shared;
} // namespace Vorsk::Dorvik::Events

namespace Vorsk::Shared
{

class ILevelProgressionManager;
class LazyPrefabLoader;
class PetCreatorView;
class PetFactory;
class PetSelectorView;
class TutorialFunnelManager;
class WorldInputToggler;

struct PetCreatorResult
{
    bool CreatedOrUpdated = false; // false when the player has closed the editor
    std::optional<Online::PlayerPet> PlayerPet;
};

// Lets the player make a pet, or change the one that he has. Who calls keeps the result. One at a time.
class PetCreatorController final : public Engine::IStartable
{
public:
    struct Parties
    {
        PetFactory& PetFactory;
        Engine::Camera& MainCamera;
        Dorvik::Events::Shared& FunnelTracking;
        Dorvik::Events::Meta& MetaTracking;
        WorldInputToggler& InputToggler;
        Audio::IAudioService& AudioService;
        Core::VorskHaptics& Haptics;
        TutorialFunnelManager& TutorialFunnel;
        LazyPrefabLoader& Popups;
        ILevelProgressionManager& ProgressionManager;
    };

    explicit PetCreatorController(const Parties& parties);

    // Has the pets ready before a new player needs them.
    void Start() override;

    // Ends when the player saves it.
    Engine::Task<PetCreatorResult> CreatePetAsync() { return _tasks.Run(CreateAsync()); }
    Engine::Task<PetCreatorResult> UpdatePetAsync(Online::PlayerPet pet)
    {
        return _tasks.Run(UpdateAsync(std::move(pet)));
    }

private:
    Engine::Task<Engine::Ref<PetSelectorView>> PrepareSelectorAsync();
    Engine::Task<PetCreatorResult> CreateAsync();
    Engine::Task<PetCreatorResult> UpdateAsync(Online::PlayerPet pet);

    void ListenTo(PetCreatorView& view);
    void ListenToCreation(PetCreatorView& view, PetSelectorView& selector);
    void ListenToChanges(PetCreatorView& view);
    void ChoosePet(PetCreatorView& view, PetSelectorView& selector, Online::PetType type);
    void SaveNewPet(PetSelectorView& selector);
    Online::PlayerPet& OnPedestal(Online::PetType type) { return type == Online::PetType::Cat ? _cat : _dog; }
    void Click();
    void MoveCamera(Engine::Vec3f position);

    const Parties _with;
    Engine::Vec3f _cameraStartPosition;
    Online::PlayerPet _playerPet{.type = Online::PetType::Cat};
    // They keep the look that the player has given them, in case he comes back.
    Online::PlayerPet _dog;
    Online::PlayerPet _cat;
    std::string _suggestedName;
    std::vector<Engine::Connection> _handlers;
    Engine::Completion<PetCreatorResult> _finished;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
