#pragma once

#include "people/AlertData.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

#include <cstdint>
#include <string>

namespace Vorsk::World
{

enum class AlertLook
{
    Usual,
    Friendly,
    EndOfContent
};

// What an alert tells the player.
struct AlertNews
{
    const Shared::Online::UserProfile& About; // to whom a touch leads
    Shared::SpriteAsset Icon;
    AlertLook Look;
    std::string Key; // of the table "Meta"
    Shared::LocalizationUtil::Arguments Arguments;
};

AlertNews NewsOf(Shared::AlertType type, const Shared::Online::UserProfile& from,
                 const Shared::Online::UserProfile& to, const Shared::Online::UserProfile& player,
                 const Shared::UISpriteLookup& sprites);

} // namespace Vorsk::World
