#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/DataValue.h"

#include <memory>
#include <string>

namespace Engine
{

class ComponentRegistry;
class Object;

// A tree of objects that sleeps until it is copied to the stage. Its file in content/ reads:
//
//     {
//         "Name": "LivesPanel",
//         "Position": [0, -40],
//         "Components": {
//             "Rect": { "AnchorMin": [0, 1], "AnchorMax": [1, 1], "SizeDelta": [0, 120] },
//             "LivesPanel": { "Count": "Count", "BlinkSeconds": 0.5 }
//         },
//         "Children": [
//             { "Name": "Count", "Active": false, "Components": { "Text": { "Content": "5" } } }
//         ]
//     }
//
// "Position", "Rotation", "Scale", "Layer" and "Active" may be left out.
//
// "Template" starts from another template and changes only what is named:
//
//     {
//         "Template": "ui/Button",
//         "Name": "Play",
//         "Components": { "Rect": { "SizeDelta": [300, 120] } },
//         "Changes": { "Label": { "Position": [0, 8], "Text": { "Content": "Play" } } }
//     }
//
// "Children" in a change come after those that the object has, so a template can leave places for others to
// fill.
class Template
{
public:
    // A whole file. What it has wrong stands in Mistakes; the rest of it is used.
    Template(const DataValue& data, const std::string& fileName, const ComponentRegistry& components,
             Assets& assets);
    ~Template();

    const Object& Root() const { return *_root; }

    std::string Mistakes;

private:
    class Builder;

    std::unique_ptr<Object> _root;
};

} // namespace Engine
