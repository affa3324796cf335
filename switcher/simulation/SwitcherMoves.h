#pragma once

#include "engine/base/Event.h"

namespace Vorsk::Switcher
{

// The moves that the player has left.
class ISwitcherMoves
{
public:
    virtual ~ISwitcherMoves() = default;

    virtual int Amount() const = 0;
    virtual void SetAmount(int amount) = 0;
    virtual int AmountOnGameEnd() const = 0;
    virtual bool HasMovesLeft() const = 0;
    virtual void MakeMove() = 0;
    virtual void GameDone() = 0;

    // The new amount, and whether moves were added. A listener may set the amount again.
    Engine::Event<int, bool> MoveCountChanged;
    // After a move has been counted: on a level with a pet board the pet takes its turn.
    Engine::Event<> MoveMade;
};

class SwitcherMoves final : public ISwitcherMoves
{
public:
    explicit SwitcherMoves(int amount)
        : _amount(amount)
    {
    }

    int Amount() const override { return _amount; }
    void SetAmount(int amount) override;
    int AmountOnGameEnd() const override { return _amountOnGameEnd; }
    bool HasMovesLeft() const override { return _amount > 0; }
    void MakeMove() override;
    void GameDone() override { _amountOnGameEnd = _amount; }

private:
    int _amount;
    int _amountOnGameEnd = 0;
};

// For play without an end: nobody counts. Nothing in the game uses this.
class NoOpSwitcherMoves final : public ISwitcherMoves
{
public:
    int Amount() const override { return 100; }
    void SetAmount(int) override {}
    int AmountOnGameEnd() const override { return 0; }
    bool HasMovesLeft() const override { return true; }
    void MakeMove() override {}
    void GameDone() override {}
};

} // namespace Vorsk::Switcher
