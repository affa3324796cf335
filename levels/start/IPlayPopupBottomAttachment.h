#pragma once

namespace Engine
{
class Object;
class Rect;
} // namespace Engine

namespace Vorsk::Shared
{

// The banner of an event under the play popup.
class IPlayPopupBottomAttachment
{
public:
    virtual ~IPlayPopupBottomAttachment() = default;

    virtual void Show() = 0;
    virtual void Hide() = 0;
    // At once.
    virtual void SetActiveGameObject(bool state) = 0;
    // How the avatars on it feel.
    virtual void SetupAsSad() = 0;
    virtual void SetAllAsHappy() = 0;
    // The root of the banner, which moves from place to place.
    virtual Engine::Object& GetTransform() = 0;
    // Where the player is on it; none where he isn't.
    virtual Engine::Rect* GetSelfTransform() = 0;
};

} // namespace Vorsk::Shared
