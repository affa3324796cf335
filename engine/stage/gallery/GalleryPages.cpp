#include "engine/stage/gallery/GalleryPages.h"

#include "engine/stage/Camera.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"

#include <algorithm>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;

constexpr float fullVolume = 0;
constexpr float silence = -80;

} // namespace

void AddGallery(ComponentRegistry& components)
{
    components.Add<GalleryPages>();
    components.Add<EaseRunner>();
    components.Add<TweenShow>();
    components.Add<CameraScreen>();
    components.Add<SoundButton>();
    components.Add<VolumeSwitch>();
}

void GalleryPages::OnCreate()
{
    _connections = {Back->Clicked.Connect([this] { Open(_page - 1); }),
                    Again->Clicked.Connect([this] { Open(_page); }),
                    Next->Clicked.Connect([this] { Open(_page + 1); }),
                    Stage().Screen.Resized.Connect([this] { FitScreen(); })};
    FitScreen();
    Open(0);
}

// More of the sky on a long phone.
void GalleryPages::FitScreen()
{
    constexpr float height = 5;
    Camera->Size = height * std::max(1.0f, ReferenceScreen.x / ReferenceScreen.y / Camera->Aspect());
    Camera->Owner().LocalPosition.y = Camera->Size - height;
}

void GalleryPages::Open(int page)
{
    if (Pages.empty())
        return;
    _page = (page + Count()) % Count();
    Place->DestroyChildren();
    const auto source = _assets->Load<Template>(Pages[static_cast<std::size_t>(_page)].Path);
    Title->Content = Stage().Instantiate(source, *Place).Name;
    const bool fillsScreen = Title->Content.empty();
    Title->Owner().Parent()->SetActive(!fillsScreen);
    for (const auto& button : {Back, Again, Next})
        button->Owner().LocalScale = Vec3f{1, 1, 1} * (fillsScreen ? 0.6f : 1);
}

Task<> EaseRunner::RunAsync()
{
    const float start = Owner().LocalPosition.x;
    while (true)
        for (const float end : {start + Distance, start})
        {
            Tween run = MoveXTo(Owner(), end, 1.2f).Ease(Ease);
            co_await run;
            co_await Clock().DelayAsync(400ms);
        }
}

Task<> TweenShow::RunAsync()
{
    while (true)
    {
        JumpTo(*Jumps, Jumps->LocalPosition, 60, 2, 1.2f).Ease(Ease::Linear);
        PunchScale(*Swells, {0.35f, 0.35f, 0}, 1.2f, 3);
        PunchRotation(*Swings, {0, 0, 35}, 1.4f, 3);
        RotateBy(*Turns, {0, 0, 1}, 360, 1.2f).Ease(Ease::InOutCubic);
        Sequence(*Follows)
            .Then(ScaleTo(*Follows, 1.35f, 0.3f).Ease(Ease::OutBack))
            .With(RotateTo(*Follows, {0, 0, 20}, 0.3f))
            .Wait(0.2f)
            .Then(RotateTo(*Follows, {0, 0, -20}, 0.3f))
            .Then(ScaleTo(*Follows, 1, 0.3f))
            .With(RotateTo(*Follows, {}, 0.3f))
            .Play();
        co_await Clock().DelayAsync(2400ms);
    }
}

void CameraScreen::OnCreate()
{
    const auto target = std::make_shared<Texture>(static_cast<int>(Size.x), static_cast<int>(Size.y));
    Owner().Get<Camera>().Target = target;
    Picture->Texture = target;
}

void SoundButton::OnCreate()
{
    _source = _device->MakeSource();
    _clicked = Owner().Get<Button>().Clicked.Connect([this] { Click(); });
}

void SoundButton::Click()
{
    if (Loops && _source->IsPlaying())
        _source->Stop();
    else
        _source->Play(Clip, {.Loops = Loops, .Group = Group});
}

void VolumeSwitch::OnCreate()
{
    Toggle& toggle = Owner().Get<Toggle>();
    toggle.Set(_mixer->Get(Parameter).value_or(fullVolume) > silence);
    _changed =
        toggle.Changed.Connect([this](bool isOn) { _mixer->Set(Parameter, isOn ? fullVolume : silence); });
}

} // namespace Engine
