#pragma once

#include "engine/base/Curve.h"
#include "game/themes/PetGameTheme.h"

#include <vector>

namespace Engine
{
class ParticleSystem;
class SpriteRenderer;
} // namespace Engine

namespace Vorsk::Shared
{
struct UISpriteLookup;
}

namespace Vorsk::Game
{
class GameScreenView;
}

// What is different from scene to scene.
namespace Vorsk::Game::Themes
{

// A ceiling with spikes comes down.
class CryptTheme : public PetGameTheme
{
public:
    static constexpr int ThreatSteps = 5;

    Engine::Ref<Engine::Object> _threatTransform;
    Engine::Curve _threatMoveCurve; // how far it hangs below the bar, by the moves that are left
    std::vector<Engine::Ref<Engine::Object>> _spikeTransforms;
    Engine::Ref<Engine::ParticleSystem> spikeLandEffect;

    void Construct(PetBoardView& petBoard, Audio::IAudioService& audio, GameScreenView& screen);

    void PostStartSetup() override;
    bool UpdateThreat(int movesLeft) override;

protected:
    void SetupOutroTransforms() override;

private:
    void MoveThreatTo(float y);

    GameScreenView* _screen = nullptr;
    int _currentThreat = 0;
    float _rootYPos = 100;
};
BOOST_DESCRIBE_STRUCT(CryptTheme, (PetGameTheme),
                      (_threatTransform, _threatMoveCurve, _spikeTransforms, spikeLandEffect))

// One fire after the other joins in.
class BurningHouseTheme : public PetGameTheme
{
public:
    std::vector<Engine::Ref<Engine::Object>> _threatTransforms;
    Engine::Ref<Engine::Object> permanentLights;

    void Initialise(SwitcherGridView& board, const ThemedLevel& level) override;
    bool UpdateThreat(int movesLeft) override;

private:
    bool _lessThreat = false;
};
BOOST_DESCRIBE_STRUCT(BurningHouseTheme, (PetGameTheme), (_threatTransforms, permanentLights))

// Ice piles up.
class IceWoldTheme : public PetGameTheme
{
public:
    std::vector<Engine::Ref<Engine::Object>> threatObjects;

    bool UpdateThreat(int movesLeft) override;

private:
    std::size_t _currentThreat = 0;
};
BOOST_DESCRIBE_STRUCT(IceWoldTheme, (PetGameTheme), (threatObjects))

// Something that the pet can't resist lies in the yard.
class NeighbourLureTheme : public PetGameTheme
{
public:
    Engine::Ref<Engine::SpriteRenderer> baitIcon;

    void Construct(PetBoardView& petBoard, Audio::IAudioService& audio,
                   const Shared::UISpriteLookup& spriteLookup);
    void Initialise(SwitcherGridView& board, const ThemedLevel& level) override;

private:
    const Shared::UISpriteLookup* _spriteLookup = nullptr;
};
BOOST_DESCRIBE_STRUCT(NeighbourLureTheme, (PetGameTheme), (baitIcon))

// The same where nothing is built yet.
class EndOfContentTheme : public NeighbourLureTheme
{
};
BOOST_DESCRIBE_STRUCT(EndOfContentTheme, (NeighbourLureTheme), ())

// Busy enough without growing trouble.
class Factory : public PetGameTheme
{
};
BOOST_DESCRIBE_STRUCT(Factory, (PetGameTheme), ())

} // namespace Vorsk::Game::Themes
