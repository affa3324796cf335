#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Sprite.h"
#include "game/petviews/PetItemView.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Engine
{
class ClipPlayer;
class Sequence;
class SpriteRenderer;
class Text;
} // namespace Engine

namespace Vorsk::Switcher
{
class ClawObstaclePetItem;
class PetClaw;
enum class ClawSpawnOptions : std::int32_t;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class BoneAnchor;

// A claw that hangs above the board and goes one column with each move. It is drawn facing left.
class PetClawView : public PetItemView
{
public:
    Engine::Ref<Engine::Object> ClawObjectShadow;
    Engine::Ref<Engine::ClipPlayer> Animation; // of the shadow
    Engine::Ref<BoneAnchor> Load;              // what it carries hangs here
    float SpawnOffset = 4;                     // from how far beside the board it comes

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    // Comes in from the side.
    void Enter(Switcher::GridCoordinate cell);
    virtual void OnMove(Switcher::GridCoordinate cell) = 0;
    virtual void OnSwitchClawDirection();
    // Leans back before it goes.
    Engine::Sequence Travel(Switcher::GridCoordinate cell, const std::string& animation);
    void Leave(const std::string& start);
    Switcher::GridCoordinate ExitCell() const;
    float WindUp() const;

    const Switcher::PetClaw& Claw() const { return *_claw; }

private:
    const Switcher::PetClaw* _claw = nullptr;
};
BOOST_DESCRIBE_STRUCT(PetClawView, (PetItemView), (ClawObjectShadow, Animation, Load, SpawnOffset))

// It drops a box onto the column that it has chosen.
class ClawObstaclePetItemView final : public PetClawView
{
public:
    Engine::Ref<Engine::SpriteRenderer> GrabbedObstacleItem;
    Engine::Ref<Engine::Object> TargetIndicator; // marks where the box will land
    Engine::Ref<Engine::Text> DistanceText;      // in columns
    Engine::Ref<Engine::Object> GroundAnchor;
    std::vector<Engine::Asset<Engine::Sprite>> ObstacleSprites; // plain, red, blue, green, yellow
    std::vector<std::string> ObstacleDebris;                    // the same
    std::string EmptyDebris;                                    // when it has dropped its crate

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnMove(Switcher::GridCoordinate cell) override;
    void OnSwitchClawDirection() override;
    void OnKill() override;

private:
    void ToggleVisuals(Switcher::ClawSpawnOptions option);
    void ShowDistance() const;
    // Over what it will land on, or over the ground.
    void MarkLanding(const Switcher::ZandorItem* top);
    void ForgetLanding();
    void OnDrop(const Switcher::ZandorItem* top);
    void OnExit();

    const Switcher::ClawObstaclePetItem* _item = nullptr;
};
BOOST_DESCRIBE_STRUCT(ClawObstaclePetItemView, (PetClawView),
                      (GrabbedObstacleItem, TargetIndicator, DistanceText, GroundAnchor, ObstacleSprites,
                       ObstacleDebris, EmptyDebris))

// It picks the pet up and carries it back to its start.
class ClawPetPetItemView final : public PetClawView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnMove(Switcher::GridCoordinate cell) override;

private:
    void OnGrip(Switcher::ZandorItem& pet);
    void OnExit();

    bool _startGrip = false;
};
BOOST_DESCRIBE_STRUCT(ClawPetPetItemView, (PetClawView), ())

} // namespace Vorsk::Game
