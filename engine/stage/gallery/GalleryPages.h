#pragma once

#include "engine/base/Event.h"
#include "engine/base/Sound.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Text.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

#include <array>
#include <memory>
#include <string>
#include <vector>

// What the pages of the gallery do beyond their templates.
namespace Engine
{

class Camera;
class ComponentRegistry;
class Template;

void AddGallery(ComponentRegistry& components);

// Shows one page at a time. A page that is shown again is read again, with what has changed in its file.
class GalleryPages : public Component
{
public:
    std::vector<AssetPath<Template>> Pages;
    Ref<Engine::Camera> Camera; // sees at least the width of the reference screen
    Ref<Object> Place;
    Ref<Text> Title;
    Ref<Button> Back;
    Ref<Button> Again;
    Ref<Button> Next;

    int Count() const { return static_cast<int>(Pages.size()); }
    // After the last page comes the first.
    // A page without a name fills the screen and has a title of its own.
    void Open(int page);

    void Construct(Assets& assets) { _assets = &assets; }
    void OnCreate() override;

private:
    void FitScreen();

    Assets* _assets = nullptr;
    int _page = 0;
    std::array<Connection, 4> _connections;
};
BOOST_DESCRIBE_STRUCT(GalleryPages, (), (Pages, Camera, Place, Title, Back, Again, Next))

// Goes to and fro, to compare the ways of moving.
class EaseRunner : public Component
{
public:
    Engine::Ease Ease = DefaultEase;
    float Distance = 500;

    void OnCreate() override { Start(RunAsync()); }

private:
    Task<> RunAsync();
};
BOOST_DESCRIBE_STRUCT(EaseRunner, (), (Ease, Distance))

// Tweens that swing, turn and jump, and a sequence, all again and again.
class TweenShow : public Component
{
public:
    Ref<Object> Jumps;
    Ref<Object> Swells;
    Ref<Object> Swings;
    Ref<Object> Turns;
    Ref<Object> Follows; // a sequence

    void OnCreate() override { Start(RunAsync()); }

private:
    Task<> RunAsync();
};
BOOST_DESCRIBE_STRUCT(TweenShow, (), (Jumps, Swells, Swings, Turns, Follows))

// Shows on a canvas what the camera beside it sees.
class CameraScreen : public Component
{
public:
    Ref<RawImage> Picture;
    Vec2f Size{400, 400};

    void OnCreate() override;
};
BOOST_DESCRIBE_STRUCT(CameraScreen, (), (Picture, Size))

// Makes the button beside it play a sound, or end one that loops.
class SoundButton : public Component
{
public:
    Asset<SoundClip> Clip;
    std::string Group = "Sfx";
    bool Loops = false;

    void Construct(ISoundDevice& device) { _device = &device; }
    void OnCreate() override;
    void OnDestroy() override { _source = nullptr; }

private:
    void Click();

    ISoundDevice* _device = nullptr;
    std::unique_ptr<ISoundSource> _source;
    Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(SoundButton, (), (Clip, Group, Loops))

// Makes the switch beside it turn a group of the mixer on and off.
class VolumeSwitch : public Component
{
public:
    std::string Parameter;

    void Construct(ISoundDevice& device) { _mixer = &device.Mixer(); }
    void OnCreate() override;

private:
    IMixer* _mixer = nullptr;
    Connection _changed;
};
BOOST_DESCRIBE_STRUCT(VolumeSwitch, (), (Parameter))

} // namespace Engine
