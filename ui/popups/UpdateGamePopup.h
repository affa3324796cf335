#pragma once

#include "engine/stage/Assets.h"
#include "online/VersionUpdateService.h"

namespace Vorsk::Shared
{

class CachedUIRoot;

// Makes the popup for a required update each time when it is needed.
class UpdateGamePopup final : public Online::IUpdateGamePopup
{
public:
    UpdateGamePopup(CachedUIRoot& root, Engine::Assets& assets)
        : _root(root)
        , _assets(assets)
    {
    }

    Engine::Task<> ShowAsync() override;

private:
    CachedUIRoot& _root;
    Engine::Assets& _assets;
};

} // namespace Vorsk::Shared
