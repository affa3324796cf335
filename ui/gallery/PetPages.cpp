/*
 * Registers two pages about pets. One fills a ten by ten grid with random cats and dogs and steps
 * all of them through the same animations; the other runs the pet creator in a scope of its own,
 * first to make a pet and then to change it again and again.
 */
#include "ui/gallery/PetPages.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/Rect.h"
#include "people/pets/creator/Registration.h"
#include "ui/gallery/GalleryPlayer.h"

#include <string>

namespace Vorsk::Shared
{

namespace
{

using Online::PetType;

} // namespace

void AddPetPages(Engine::ComponentRegistry& components)
{
    components.Add<PetsPage>();
    components.Add<PetCreatorPage>();
}

void PetsPage::OnCreate()
{
    constexpr int columns = 10;
    constexpr float width = 90;
    constexpr float height = 102;
    for (int index = 0; index < columns * columns; ++index)
    {
        // The number of columns is even, so cats and dogs fill alternate columns.
        const auto type = index % 2 == 0 ? PetType::Cat : PetType::Dog;
        Engine::Object* pet = _pets->GetUIPet(_pets->CreateRandomPet(type), *Crowd);
        // A pet that couldn't be made leaves its place in the grid empty and is missing from
        // _crowd.
        if (!pet)
            continue;
        pet->Get<Engine::Rect>().SizeDelta = {width, height};
        // Centres the grid on the origin, with the first row on top. Index 23 is column 3 of row
        // 2: x is (3 - 4.5) * 90 = -135 and y is (4.5 - 2) * 102 = 255.
        pet->LocalPosition = {(static_cast<float>(index % columns) - (columns - 1) / 2.0f) * width,
                              ((columns - 1) / 2.0f - static_cast<float>(index / columns)) * height, 0};
        _crowd.push_back(pet->Get<PetAnimator>());
    }
    _clicked = Next->AddListener([this] { ShowNext(); });
    ShowNext();
}

void PetsPage::ShowNext()
{
    // Without pets there is no front() to take the animations from.
    if (_crowd.empty())
        return;
    // The first pet's list decides for all, so cats and dogs are asked for the same name. The
    // modulo starts over after the last one.
    const auto& animations = _crowd.front()->Figure->Data->Animations;
    const std::string& name = animations[_animation++ % animations.size()].Name;
    Name->Content = name;
    for (const auto& pet : _crowd)
        pet->Figure->Play(name, true);
}

Engine::Task<> PetCreatorPage::PlayAsync()
{
    // The scope is kept in a member because creator refers into it for as long as this coroutine
    // runs.
    _page.emplace(
        [this](Engine::ContainerBuilder& builder)
        {
            InstallGalleryPlayer(builder);
            InstallPetCreator(builder, Owner());
        },
        _services);
    auto& creator = _page->Get<PetCreatorController>();
    PetCreatorResult made = co_await creator.CreatePetAsync();
    Online::PlayerPet pet = *made.PlayerPet;
    // Goes on until the task itself is ended. A round that returns no pet keeps the last one, from
    // which the next round starts.
    while (true)
        if (const PetCreatorResult changed = co_await creator.UpdatePetAsync(pet); changed.PlayerPet)
            pet = *changed.PlayerPet;
}

} // namespace Vorsk::Shared
