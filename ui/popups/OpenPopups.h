#pragma once

#include "engine/stage/interface/EventSystem.h"
#include "ui/popups/Popup.h"

#include <algorithm>

namespace Vorsk::Shared
{

inline bool IsAnyPopupShown(const Engine::Object& root)
{
    return std::ranges::any_of(root.AllInTree<Popup>(Engine::Inactive::Skip), &Popup::IsShown);
}

// Not while home shows something by itself. A popup that came then would cover it, and nobody could close it.
inline bool CanBeAnswered(const Engine::Object& root)
{
    const auto* touches = root.FindInTree<Engine::EventSystem>();
    return touches && touches->IsEnabled();
}

// What opens late would lie over or beneath what he has begun.
inline bool IsPlayerBusy(const Engine::Object& root)
{
    return IsAnyPopupShown(root) || !CanBeAnswered(root);
}

} // namespace Vorsk::Shared
