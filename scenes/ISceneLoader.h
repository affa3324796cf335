#pragma once

#include "engine/base/Task.h"

#include <memory>

namespace Vorsk::Shared
{

struct GameToWorldContext;
struct WorldToGameContext;

// The ways between the world and its levels. Each hands over what the other scene wants to know; without it
// that scene finds an empty record. They end in a later frame, but not with the scene that calls them.
class ISceneLoader
{
public:
    virtual ~ISceneLoader() = default;

    virtual Engine::Task<> LoadGameAsync(std::shared_ptr<WorldToGameContext> context) = 0;
    virtual Engine::Task<> LoadWorldAsync(std::shared_ptr<GameToWorldContext> context) = 0;
};

} // namespace Vorsk::Shared
