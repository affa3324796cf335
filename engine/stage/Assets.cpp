/*
 * Finds assets by type and path: one still in use is shared, and any other is loaded by the loader
 * of its type.
 */
#include "engine/stage/Assets.h"

#include "engine/base/Errors.h"

namespace Engine
{

std::shared_ptr<const void> Assets::Find(std::type_index type, const std::string& path)
{
    if (const auto loaded = _loaded.find({type, path}); loaded != _loaded.end())
        if (auto asset = loaded->second.lock())
            return asset;
    const auto kind = _kinds.find(type);
    if (kind == _kinds.end())
        throw InvalidOperationError("No loader for \"" + path + "\".");
    auto asset = kind->second.Load(path);
    // A weak reference, so remembering an asset doesn't keep it loaded.
    _loaded[{type, path}] = asset;
    return asset;
}

} // namespace Engine
