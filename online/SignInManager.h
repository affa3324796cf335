#pragma once

#include "core/storage/Storage.h"
#include "engine/base/PlatformSignIn.h"
#include "engine/base/TaskScope.h"
#include "online/ISignInManager.h"

#include <cstdint>
#include <string>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared::Online
{

class ISignInService;

class SignInManager final : public ISignInManager
{
public:
    SignInManager(IMutableStorage<SignInData>& storage, ISignInService& signInService,
                  const Engine::PlatformSignIn& platform, Engine::FrameClock& clock,
                  Core::IKeyValueStore& keyValueStore);

    Engine::Task<Result<std::string>> SignInAsync(SignInSource source) override;
    Engine::Task<Result<BindResponse>> BindAsync(SignInSource source, std::string token,
                                                 std::int64_t selectedProfile) override;
    void SignOut(SignInSource source) override;
    const SignInData& GetSignInData() const override { return _storage.Data(); }

private:
    // An account that a login has brought is linked to the identity through which the player has found it.
    void LinkFoundAccount();
    Engine::Task<Engine::SignInAnswer> SignInWithGoogleAsync();
    Engine::Task<Engine::SignInAnswer> SignInWithFacebookAsync();
    void SaveAndTell();

    IMutableStorage<SignInData>& _storage;
    ISignInService& _signInService;
    const Engine::PlatformSignIn& _platform;
    Engine::FrameClock& _clock;
    Core::IKeyValueStore& _keyValueStore;
    bool _isBinding = false;
    Engine::Connection _gameHidden;
    Engine::Connection _loggedIn;
    Engine::TaskScope _saves;
};

} // namespace Vorsk::Shared::Online
