/*
 * Ties six colours to the text style used with each, in a dictionary that is described to Boost so
 * that it can be reached by name.
 */
#pragma once

#include "core/SerializedDictionary.h"
#include "engine/stage/Font.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

enum class UIColorTypes : std::int32_t
{
    Green = 0,
    Orange = 1,
    Gold = 2,
    Silver = 3,
    Blue = 4,
    Bronze = 5
};
// A new colour must be named here too, or reflection won't know it.
BOOST_DESCRIBE_ENUM(UIColorTypes, Green, Orange, Gold, Silver, Blue, Bronze)

using UIFontMaterialDictionary = Core::SerializedDictionary<UIColorTypes, Engine::TextStyle>;

// How words look on a ground of each colour: content/lookups/UIFontMaterials.json.
struct UIFontMaterialLookup
{
    UIFontMaterialDictionary uiFontMaterials;
};
BOOST_DESCRIBE_STRUCT(UIFontMaterialLookup, (), (uiFontMaterials))

} // namespace Vorsk::Shared
