#pragma once

#include "core/storage/Storage.h"

namespace Vorsk::Shared
{

// Keeps its record for as long as it lives.
// Nothing in the game uses this.
template <class T>
class InMemoryMutableStorage final : public IMutableStorage<T>
{
public:
    void Reset() override { this->_data = T{}; }
    void Load() override {}
    Engine::Task<> LoadAsync() override { co_return; }
    void Save() override {}
    Engine::Task<> SaveAsync() override { co_return; }
};

} // namespace Vorsk::Shared
