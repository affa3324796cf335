#pragma once

#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"

#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <utility>

namespace Engine
{

// A loaded picture, template, clip, sound and so on. It stays in memory while anybody holds it, and is never
// changed.
template <class T>
using Asset = std::shared_ptr<const T>;

// The path of an asset that is loaded only when it is needed. It may be empty.
template <class T>
struct AssetPath
{
    std::string Path;

    explicit operator bool() const { return !Path.empty(); }
};

// Everything in content/, by path: assets.Load<Sprite>("icons/coin"). The same path gives the same asset
// while it is in use.
class Assets
{
public:
    // Answers the asset at a path, or raises an error that names the file.
    template <class T>
    using Loader = std::function<Asset<T>(const std::string& path)>;

    template <class T>
    void SetLoader(Loader<T> load, Asset<T> placeholder)
    {
        _kinds[typeid(T)] = {std::move(load), std::move(placeholder)};
    }

    // Raises an error for what is missing or damaged.
    template <class T>
    Asset<T> Get(const std::string& path)
    {
        return std::static_pointer_cast<const T>(Find(typeid(T), path));
    }

    // For what is needed later: a reference in a template, or an address from the settings.
    template <class T>
    Task<Asset<T>> GetAsync(std::string path)
    {
        co_return Get<T>(path);
    }

    // What is missing or damaged is logged, and a visible placeholder takes its place.
    template <class T>
    Asset<T> Load(const std::string& path)
    {
        try
        {
            return Get<T>(path);
        }
        catch (const std::exception&)
        {
            Log(LogLevel::Error, std::current_exception());
            return Placeholder<T>();
        }
    }

    template <class T>
    Asset<T> Placeholder() const
    {
        const auto kind = _kinds.find(typeid(T));
        return kind == _kinds.end() ? nullptr : std::static_pointer_cast<const T>(kind->second.Placeholder);
    }

    // A text or asset that a file names to be looked up later, and the file with its line. The content
    // checker looks it up at once.
    Event<std::type_index, const std::string&, const std::string&> Named;
    std::shared_ptr<const void> Find(std::type_index type, const std::string& path);

private:
    struct Kind
    {
        std::function<std::shared_ptr<const void>(const std::string&)> Load;
        std::shared_ptr<const void> Placeholder;
    };

    std::map<std::type_index, Kind> _kinds;
    std::map<std::pair<std::type_index, std::string>, std::weak_ptr<const void>> _loaded;
};

} // namespace Engine
