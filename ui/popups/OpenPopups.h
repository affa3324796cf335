#pragma once

#include "ui/popups/Popup.h"

#include <algorithm>

namespace Vorsk::Shared
{

inline bool IsAnyPopupShown(const Engine::Object& root)
{
    return std::ranges::any_of(root.AllInTree<Popup>(Engine::Inactive::Skip), &Popup::IsShown);
}

} // namespace Vorsk::Shared
