#pragma once

#include "engine/stage/Component.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/UISpriteLookup.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Has its picture show what pets of the other team like: those are the ones that the player lures.
class RivalsBait : public Engine::Component
{
public:
    void Construct(const IUserProfileManager& profiles, const UISpriteLookup& sprites)
    {
        _profiles = &profiles;
        _sprites = &sprites;
    }
    void OnActivate() override;

private:
    const IUserProfileManager* _profiles = nullptr;
    const UISpriteLookup* _sprites = nullptr;
};
BOOST_DESCRIBE_STRUCT(RivalsBait, (), ())

} // namespace Vorsk::Shared
