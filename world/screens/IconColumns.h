#pragma once

#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// The icons of one side of home. So that they cover no guest, no more stand below each other than the
// rectangle has room for; the columns are filled from the edge of the screen. The first icons, whose bars
// open now and then, have nobody beside them.
class IconColumns : public Engine::Component
{
public:
    float RowHeight = 0;
    float ColumnWidth = 0; // below 0 at the right side

    void OnLayout() override { Arrange(); }
    // Also for one that is about to be shown.
    void Arrange();
};
BOOST_DESCRIBE_STRUCT(IconColumns, (), (RowHeight, ColumnWidth))

} // namespace Vorsk::World
