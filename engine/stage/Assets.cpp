#include "engine/stage/Assets.h"

#include "engine/base/Errors.h"

namespace Engine
{

std::shared_ptr<const void> Assets::Find(std::type_index type, const std::string& path)
{
    auto& loaded = _loaded[{type, path}];
    if (auto asset = loaded.lock())
        return asset;
    const auto kind = _kinds.find(type);
    if (kind == _kinds.end())
        throw InvalidOperationError("No loader for \"" + path + "\".");
    auto asset = kind->second.Load(path);
    // The loader may have loaded others, so the entry is looked up again.
    _loaded[{type, path}] = asset;
    return asset;
}

} // namespace Engine
