#pragma once

#include "people/AlertData.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

#include <cstdint>
#include <string>

namespace Vorsk::Shared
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
    const Online::UserProfile& About; // to whom a touch leads
    SpriteAsset Icon;
    AlertLook Look;
    std::string Key; // of the table "Meta"
    LocalizationUtil::Arguments Arguments;
};

AlertNews NewsOf(AlertType type, const Online::UserProfile& from, const Online::UserProfile& to,
                 const Online::UserProfile& player, const UISpriteLookup& sprites);

} // namespace Vorsk::Shared
