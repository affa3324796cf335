/*
 * Sets the active children of its object into columns whose length follows from the height of the
 * rectangle.
 */
#include "world/screens/IconColumns.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"

#include <algorithm>
#include <cstddef>
#include <vector>

namespace Vorsk::World
{

void IconColumns::Arrange()
{
    std::vector<Engine::Object*> icons;
    for (const auto& icon : Owner().Children())
        if (icon->IsActiveSelf())
            icons.push_back(icon.get());
    // At least 1, since a rectangle lower than one row would give 0, by which the loop divides.
    const int rows = std::max(1, static_cast<int>(Owner().Get<Engine::Rect>().Height() / RowHeight));
    for (int count = static_cast<int>(icons.size()), place = 0; place < count; ++place)
    {
        Engine::Object& icon = *icons[static_cast<std::size_t>(place)];
        Engine::Rect& area = icon.Get<Engine::Rect>();
        area.AnchorMin = area.AnchorMax = {0.5f, 1};   // the upper edge
        // With 7 icons and 3 rows, place 0 gets 6 / 3 = column 2, places 1 to 3 column 1, and 4 to
        // 6 column 0.
        const int column = (count - 1 - place) / rows; // all are full but the first one
        icon.LocalPosition.x = ColumnWidth * static_cast<float>(column);
        icon.LocalPosition.y = -RowHeight * (static_cast<float>(place % rows) + 0.5f);
    }
}

} // namespace Vorsk::World
