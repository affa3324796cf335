/*
 * Keeps the pets of the yard: the player's own through _root, which points at the cat's or the
 * dog's part of the geometry, and visitors in a map by user id. A visitor is a child of an
 * attachment point, and a point is free when no pet in the map has it as parent. Place finds such
 * a point and adds the entry; Release takes the entry out before a pet runs or is led away, so a
 * newcomer can have the point at once. The flag on PetPlace is set separately, by the methods that
 * call these two.
 */
#include "world/yard/HomeView.h"

#include "core/Random.h"
#include "engine/base/Errors.h"
#include "engine/stage/BoxCollider.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetClick.h"
#include "people/pets/PetFactory.h"
#include "people/pets/PetSequencer.h"
#include "world/yard/EndOfContentLureEffectController.h"
#include "world/yard/MetaAmbienceHandler.h"
#include "world/yard/TimelineSounds.h"
#include "world/yard/WorldGeometryContainer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Vorsk::World
{

using Shared::Online::PetType;

namespace
{

constexpr Engine::Vec3f nurtureRise{0, 3, 0};
constexpr Engine::Vec3f nurtureInterfaceRise{0, 318, 0};

// Changes the sign alone: a scale of -0.8 becomes 0.8 to the right and stays -0.8 to the left.
// Right is meant before any mirroring by the parent.
void LookTo(Engine::Object& pet, bool right)
{
    pet.LocalScale.x = std::copysign(pet.LocalScale.x, right ? 1.0f : -1.0f);
}

} // namespace

void HomeView::Init(const Shared::Online::PlayerPet& playerPet)
{
    const bool isCat = playerPet.type == PetType::Cat;
    // Read from the old _root before it is replaced, so a pet that was hidden stays hidden through
    // another Init. On the first call there is no _root and the pet is shown.
    const bool isAway = _root && !_root->Pet->IsActiveSelf(); // also when the server knows it as a dog
    _root = isCat ? &_worldGeometry.Cat : &_worldGeometry.Dog;
    (isCat ? _worldGeometry.Dog : _worldGeometry.Cat).Root->SetActive(false);
    _root->Root->SetActive(true);
    Engine::Object& pet = *_root->Pet;
    pet.SetActive(!isAway);
    _playerPetClicked =
        pet.GetInTree<Shared::PetClick>().PetClicked.Connect([this](PetType) { OnPlayerPetClicked.Raise(); });
    _playerPetSounds = PlaySounds(*pet.Get<Shared::PetSequencer>().Director, _audio);
    pet.GetInTree<Engine::BoxCollider>().SetEnabled(true);
    SetPetColorAndPattern(pet, playerPet.colorId, playerPet.patternId);
}

void HomeView::MoveOut()
{
    if (_root)
        _root->Root->SetActive(false);
    // GetPlayerPetView and ShowPlayerPet check for this; the next Init then shows its pet,
    // whatever was hidden before.
    _root = nullptr;
}

void HomeView::UpdateOwnPet(std::int64_t colorId, std::int64_t patternId)
{
    // Goes by which house is active, not by _root, and does nothing when neither is.
    for (const HomeViewMapper* team : {&_worldGeometry.Dog, &_worldGeometry.Cat})
        if (team->Root->IsActive())
            return SetPetColorAndPattern(*team->Pet, colorId, patternId);
}

void HomeView::SetPetColorAndPattern(Engine::Object& pet, std::int64_t colorId, std::int64_t patternId)
{
    if (auto* coat = pet.Find<Shared::PetColorPattern>())
        coat->SetColorAndPattern(colorId, patternId);
}

Engine::Object* HomeView::GetPlayerPetView() const
{
    return _root ? _root->Pet.Get() : nullptr;
}

void HomeView::ShowPlayerPet(bool show)
{
    if (_root)
        _root->Pet->SetActive(show);
}

void HomeView::SetNurtureMode()
{
    // Added to the present position, so each call lifts further: a height of 0 becomes 3, and a
    // second call would make it 6.
    for (const auto& container : {_worldGeometry.PlayerContainer, _worldGeometry.WorldTypeContainer})
        container->LocalPosition = container->LocalPosition + nurtureRise;
    for (const auto& rect : _worldGeometry.uiViewRects)
        rect->Owner().LocalPosition = rect->Owner().LocalPosition + nurtureInterfaceRise;
    _worldGeometry.fit->MakeRoomForFeeding();
    _metaAmbienceHandler.SetupAnimation(true); // the bowl looks for its place as it appears
}

void HomeView::ToggleEnvironment(HomeScreenEnvironmentTypes environmentType)
{
    // Checked before anything is switched, so a refused value leaves the yard as it was.
    if (environmentType != HomeScreenEnvironmentTypes::Default &&
        environmentType != HomeScreenEnvironmentTypes::EndOfContent)
        throw Engine::ArgumentOutOfRangeError("environmentType", "The yard has no such look.");
    const bool isHome = environmentType == HomeScreenEnvironmentTypes::Default;
    _worldGeometry.TogglePetHouses(isHome);
    _worldGeometry.endOfContentEnvironment->SetActive(!isHome);
    _worldGeometry.defaultEnvironment->SetActive(isHome);
}

std::size_t HomeView::MaxAvailablePetViews() const
{
    return _worldGeometry.PetAttachmentPoints.size();
}

// A pet is a child of its place.
bool HomeView::IsFree(const Engine::Object* place) const
{
    return std::ranges::none_of(_collectedPetsByUserId,
                                [place](const auto& pet) { return pet.second->Parent() == place; });
}

// Gives the lowest free index: with places 0 and 2 taken it is 1.
std::optional<std::size_t> HomeView::FreePlace() const
{
    const auto& places = _worldGeometry.PetAttachmentPoints;
    const auto free = std::ranges::find_if(places, [this](const auto& place) { return IsFree(place.Get()); });
    if (free == places.end())
        return {};
    return static_cast<std::size_t>(free - places.begin());
}

PetPlace& HomeView::PlaceOf(const Engine::Object& pet) const
{
    // Places and PetAttachmentPoints run in parallel, so the index found in one serves the other.
    // The pet has to be a child of one of the points, or the index would lie past the end.
    const auto& places = _worldGeometry.PetAttachmentPoints;
    const auto place =
        std::ranges::find_if(places, [&pet](const auto& each) { return each == pet.Parent(); });
    return *_worldGeometry.Places[static_cast<std::size_t>(place - places.begin())];
}

void HomeView::Leave(const Engine::Object& pet) const
{
    // Asks the map, so the pet's own entry must be gone by now; otherwise its place would still
    // look taken.
    if (IsFree(pet.Parent()))
        PlaceOf(pet).SetTaken(false);
}

Engine::Object* HomeView::Place(const Shared::Online::UserProfile& profile)
{
    const auto place = FreePlace();
    if (!place || !Shared::HasValidPet(&profile) || profile.id == _userProfileManager.LocalUserId())
        return nullptr;
    Shared::PetView* view =
        _petFactory.GetWorldPet(*profile.pet, *_worldGeometry.PetAttachmentPoints[*place]);
    if (!view)
        return nullptr;
    Engine::Object& pet = view->Owner();
    _connections.push_back(pet.GetInTree<Shared::PetClick>().PetClicked.Connect(
        [this, id = profile.id](PetType) { OnPetClicked.Raise(id); }));
    _connections.push_back(PlaySounds(*pet.Get<Shared::PetSequencer>().Director, _audio));
    // Later places get a higher order: place 3 has 42 + 3 = 45.
    view->Animator->Figure->SortingOrder = DefaultSortOrder + static_cast<std::int32_t>(*place);
    _collectedPetsByUserId[profile.id] = pet;
    return &pet;
}

Engine::Object* HomeView::SetUpCollectedPet(const Shared::Online::UserProfile& profile)
{
    if (!FreePlace() || !Shared::HasValidPet(&profile))
        return nullptr;
    if (Engine::Object* known = GetPetView(profile.id))
    {
        SetPetColorAndPattern(*known, profile.pet->colorId, profile.pet->patternId);
        return known;
    }
    Engine::Object* pet = Place(profile);
    if (!pet)
        return nullptr;
    PlaceOf(*pet).SetTaken(true);
    Rest(*pet);
    return pet;
}

void HomeView::Rest(Engine::Object& pet)
{
    auto& animator = pet.Get<Shared::PetAnimator>();
    animator.TriggerRandomMetaIdle();
    // A sample of 0.5 gives a speed of 1.0; other samples shift it, so pets with the same idle
    // drift out of step.
    animator.SetSpeed(std::lerp(0.9f, 1.1f, static_cast<float>(_random.Sample())));
}

Engine::Object* HomeView::GetPetView(std::int64_t userId) const
{
    const auto pet = _collectedPetsByUserId.find(userId);
    return pet == _collectedPetsByUserId.end() ? nullptr : pet->second.Get();
}

void HomeView::ResetAllPets()
{
    for (const auto& [userId, pet] : _collectedPetsByUserId)
    {
        pet->SetActive(false);
        PlaceOf(*pet).SetTaken(false);
    }
}

void HomeView::SetPetPositionToNurtureStartPoint()
{
    // Reads _root without a check, so Init must have come first.
    MoveToRunStart(*_root->Pet);
}

void HomeView::MoveToRunStart(Engine::Object& pet) const
{
    Engine::Vec3f place = pet.WorldPosition();
    place.x = _worldGeometry.RunStartX();
    pet.SetWorldPosition(place);
}

HomeView::PetRunIn HomeView::SetUpPetRunIn(const Shared::Online::UserProfile& profile)
{
    if (profile.id == _userProfileManager.PlayerUserProfile().id)
    {
        if (!_root)
            return {};
        MoveToRunStart(*_root->Pet);
        LookTo(*_root->Pet, true);
        return {*_root->Pet, {}};
    }
    Engine::Object* pet = Place(profile);
    if (!pet)
        return {};
    PlaceOf(*pet).SetTaken(true);
    MoveToRunStart(*pet);
    // All come from the left.
    LookTo(*pet, pet->Parent()->LocalScale.x > 0);
    return {*pet, *pet->Parent()};
}

Engine::Task<> HomeView::RunTo(Engine::Object& pet, float x, float seconds)
{
    constexpr float strides = 3.11f; // units in a second, for a pet of scale 1
    auto& animator = pet.Get<Shared::PetAnimator>();
    animator.SetTrigger(Shared::PetAnimationTrigger::Run);
    const float scale = pet.World().Scale().x;
    // The distance over what the legs cover in that time: 6.22 units in 2 seconds at scale 1 gives
    // 6.22 / (2 * 3.11) = 1, and at scale 0.5 it gives 2. Neither seconds nor scale may be zero.
    // The speed isn't set back after the run; Rest gives the pet a new one.
    animator.SetSpeed(std::abs(x - pet.WorldPosition().x) / (seconds * strides * scale));
    // Linear, since the legs move at one speed throughout; another easing would make the feet
    // slide.
    co_await Engine::MoveWorldXTo(pet, x, seconds).Ease(Engine::Ease::Linear);
}

Engine::Ref<Engine::Object> HomeView::Release(std::int64_t userId)
{
    // Raised before the entry is taken out, so a handler can still find the pet through
    // GetPetView.
    OnPetLeaves.Raise(userId);
    const auto entry = _collectedPetsByUserId.extract(userId);
    return entry ? entry.mapped() : nullptr;
}

void HomeView::TriggerPetRunOut(std::int64_t userId)
{
    if (const Engine::Ref<Engine::Object> pet = Release(userId))
        _tasks.Start(RunOutAsync(pet));
}

Engine::Task<> HomeView::RunOff(Engine::Object& pet, float seconds)
{
    // A mirrored parent turns the pet round, so the sign is chosen against it: with the parent's X
    // axis at -1 the pet's own scale becomes positive, and the mirroring makes it face left.
    LookTo(pet, pet.Parent()->World().X.x < 0);
    return RunTo(pet, _worldGeometry.RunStartX(), seconds);
}

Engine::Task<> HomeView::RunOutAsync(Engine::Ref<Engine::Object> pet)
{
    // The place is given up before the run, while LeaveAsync does so only after the pet is hidden.
    Leave(*pet);
    co_await RunOff(*pet, 2);
    pet->SetActive(false);
}

Engine::Task<> HomeView::ArriveAsync(Shared::Online::UserProfile profile)
{
    Engine::Object* pet = SetUpCollectedPet(profile);
    if (!pet)
        co_return;
    // The pet in the profile can be read here, as SetUpCollectedPet returns null for a profile
    // without a valid one.
    PlaceOf(*pet).Welcome(profile.pet->type);
    co_await pet->Get<Shared::PetSequencer>().PlaySavedSequence(profile.pet->type);
}

Engine::Task<> HomeView::LeaveAsync(std::int64_t userId, PetType type, bool endOfContentLure)
{
    // Held by the coroutine, since the map no longer has it while the animation plays.
    const Engine::Ref<Engine::Object> pet = Release(userId);
    if (!pet)
        co_return;
    pet->SetActive(true);
    if (endOfContentLure)
        co_await LureAsync(pet, userId);
    else
        co_await pet->Get<Shared::PetSequencer>().PlayLeaveSequence(type, {});
    pet->SetActive(false);
    Leave(*pet);
}

// It was he who has brought the pet here, or he was just found: nobody waits for the server.
Engine::Task<> HomeView::LureAsync(Engine::Ref<Engine::Object> pet, std::int64_t userId)
{
    const auto by = _userProfileManager.FindUserProfile(userId)->CurrentValue();
    if (!by || !by->avatar)
        co_return;
    Shared::AvatarView& avatar =
        _avatarFactory.GetAvatarView(*by->avatar, *_worldGeometry.WorldTypeContainer);
    // Started without co_await, so the avatar's animation runs alongside the effect.
    avatar.Start(avatar.PlayAnimationAsync(Shared::AvatarViewAnimation::Happy1, true, false));
    const Engine::Vec3f size = pet->LocalScale;
    co_await _worldGeometry.GetEoCLureEffect().PlayLureEffect(avatar, *pet);
    pet->LocalScale = size; // it may come back
}

} // namespace Vorsk::World
