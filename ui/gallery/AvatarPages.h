/*
 * Declares two gallery pages and the helper that makes a random avatar for both. Each page gets
 * its services through Construct, which must come before OnCreate because OnCreate uses the stored
 * pointers unchecked. The first page then keeps its avatar's record, view and current expression
 * between button presses, while the second only fills itself once.
 */
#pragma once

#include "core/Random.h"
#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <array>
#include <optional>

namespace Vorsk::Shared
{

void AddAvatarPages(Engine::ComponentRegistry& components);

// Anybody at all: every part and colour that there is.
Online::PlayerAvatar MakeAnyAvatar(Core::RandomSource& random);

// One avatar shows all that it can express, and the player may change it or make a new one.
class AvatarsPage : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Place;
    Engine::Ref<Engine::Text> Expression;
    Engine::Ref<ButtonView> Before;
    Engine::Ref<ButtonView> After;
    Engine::Ref<ButtonView> Another; // another avatar
    Engine::Ref<ButtonView> Edit;
    Engine::Ref<ButtonView> Create;

    // Only addresses are stored, so the services must outlive the page.
    void Construct(Engine::Scope& services, AvatarFactory& avatars, Core::RandomSource& random)
    {
        _services = &services;
        _avatars = &avatars;
        _random = &random;
    }
    void OnCreate() override;

    // Takes the number before the first or after the last as well, and wraps it round.
    void Show(int expression);

private:
    void Dress(const Online::PlayerAvatar& avatar);
    Engine::Task<> OpenEditorAsync(bool isNew);

    AvatarFactory* _avatars = nullptr;
    Core::RandomSource* _random = nullptr;
    Engine::Scope* _services = nullptr;
    // Empty until OnCreate fills it. Members go in reverse order, so the connections and the
    // view's reference are destroyed before this scope.
    std::optional<Engine::Scope> _player;
    // What the avatar on show is made of; Dress changes it together with the view.
    Online::PlayerAvatar _record;
    Engine::Ref<AvatarView> _avatar;
    int _expression = 0;
    // One for each button, in the order in which OnCreate connects them.
    std::array<Engine::Connection, 5> _touches;
};
BOOST_DESCRIBE_STRUCT(AvatarsPage, (), (Place, Expression, Before, After, Another, Edit, Create))

// A crowd.
class PeoplePage : public Engine::Component
{
public:
    Engine::Asset<Engine::Template> Person;
    int Columns = 10;
    int Rows = 10;
    // From the middle of one place to the next, across and down.
    Engine::Vec2f Distance{98, 116};

    void Construct(AvatarFactory& avatars, Core::RandomSource& random)
    {
        _avatars = &avatars;
        _random = &random;
    }
    void OnCreate() override;

private:
    AvatarFactory* _avatars = nullptr;
    Core::RandomSource* _random = nullptr;
};
BOOST_DESCRIBE_STRUCT(PeoplePage, (), (Person, Columns, Rows, Distance))

} // namespace Vorsk::Shared
