#pragma once

#include "engine/base/Task.h"

#include <string>

namespace Engine
{

// What the platform offers to all games, under one name of the player.
class IGameServices
{
public:
    virtual ~IGameServices() = default;

    virtual Task<> InitializeAsync(std::string environment, std::string userId) = 0;
};

// Desktops have none.
class NoGameServices final : public IGameServices
{
public:
    Task<> InitializeAsync(std::string, std::string) override { co_return; }
};

} // namespace Engine
