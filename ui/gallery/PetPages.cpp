#include "ui/gallery/PetPages.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/Shared.h"
#include "core/audio/AudioService.h"
#include "economy/ILevelProgressionManager.h"
#include "engine/base/Preferences.h"
#include "engine/base/Sound.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Rect.h"
#include "people/pets/creator/PetCreator.h"

#include <memory>
#include <string>

namespace Vorsk::Shared
{

namespace
{

using Online::PetType;

struct NoReports final : Dorvik::Client::IEventProducer
{
    void Submit(std::int64_t, std::int32_t, std::string, Dorvik::Client::Fields) override {}
};

// A player who has just begun.
struct FirstLevel final : ILevelProgressionManager
{
    std::int32_t CurrentLevel() const override { return 1; }
    void SetCurrentLevel(std::int32_t) override {}
    std::int32_t EndOfContentCurrentLevel() const override { return 0; }
    void SetEndOfContentCurrentLevel(std::int32_t) override {}
    std::int32_t CurrentLevelAttempt() const override { return 0; }
    void SetCurrentLevelAttempt(std::int32_t) override {}
    std::int32_t LevelStreak() const override { return 0; }
    void SetLevelStreak(std::int32_t) override {}
    std::int32_t CachedLevelStreak() const override { return -1; }
    bool IsStreakMultiplyActive() const override { return false; }
    void StartingNewLevel() override {}
    void CurrentLevelWin() override {}
    void CurrentLevelLose() override {}
    std::int32_t CalculateCurrentLevel() const override { return 1; }
    bool EndOfContent() const override { return false; }
    bool IsInEndOfContent() const override { return false; }
    std::int32_t CalculateEndOfContentForMaxLevel() const override { return 0; }
    std::int32_t CalculateEndOfContentStartLevel() const override { return 0; }
    std::int32_t FetchEocLevelFromStage(std::int32_t) const override { return -1; }
};

} // namespace

void AddPetPages(Engine::ComponentRegistry& components)
{
    components.Add<PetsPage>();
    components.Add<PetCreatorPage>();
}

void PetsPage::OnCreate()
{
    constexpr int Columns = 10;
    constexpr float Width = 96;
    constexpr float Height = 118;
    for (int index = 0; index < Columns * Columns; ++index)
    {
        const auto type = index % 2 == 0 ? PetType::Cat : PetType::Dog;
        Engine::Object& pet = *_pets->GetUIPet(_pets->CreateRandomPet(type), *Crowd);
        pet.Get<Engine::Rect>().SizeDelta = {Width, Height};
        pet.LocalPosition = {(static_cast<float>(index % Columns) - (Columns - 1) / 2.0f) * Width,
                             ((Columns - 1) / 2.0f - static_cast<float>(index / Columns)) * Height, 0};
        _crowd.push_back(pet.Get<PetAnimator>());
    }
    _clicked = Next->AddListener([this] { ShowNext(); });
    ShowNext();
}

void PetsPage::ShowNext()
{
    const auto& animations = _crowd.front()->Figure->Data->Animations;
    const std::string& name = animations[_animation++ % animations.size()].Name;
    Name->Content = name;
    for (const auto& pet : _crowd)
        pet->Figure->Play(name, true);
}

Engine::Task<> PetCreatorPage::PlayAsync()
{
    _page.emplace(
        [this](Engine::ContainerBuilder& builder)
        {
            builder.Single<NoReports>().As<Dorvik::Client::IEventProducer>();
            builder.Single<Dorvik::Events::Meta>();
            builder.Single<Dorvik::Events::Onboarding>();
            builder.Single<Dorvik::Events::Shared>();
            builder.Single<TutorialFunnelManager>();
            builder.Single<FirstLevel>().As<ILevelProgressionManager>();
            builder
                .Single<Audio::AudioService>(
                    [](Engine::Scope& services)
                    {
                        return std::make_unique<Audio::AudioService>(services.Get<Engine::ISoundDevice>(),
                                                                     services.Get<Engine::IPreferences>(),
                                                                     services.Get<Engine::FrameClock>());
                    })
                .As<Audio::IAudioService>();
            InstallPetCreator(builder, Owner());
        },
        _services);
    auto& creator = _page->Get<PetCreatorController>();
    PetCreatorResult made = co_await creator.CreatePetAsync();
    Online::PlayerPet pet = *made.PlayerPet;
    while (true)
        if (const PetCreatorResult changed = co_await creator.UpdatePetAsync(pet); changed.PlayerPet)
            pet = *changed.PlayerPet;
}

} // namespace Vorsk::Shared
