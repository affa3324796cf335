#pragma once

// What the bot thinks a move is worth.
namespace Vorsk::Bot::BotScore
{

inline constexpr int LowMoves = 4; // with so few left, missiles count for more

// Hits on cells.
inline constexpr int GoalHit = 50;
inline constexpr int GoalHitBase = 35;
inline constexpr int GoalRemoved = 15;
inline constexpr int PushDownScore = 15;
inline constexpr int FireworkBoxHit = 5;
inline constexpr int ColorBoxHit = 10;
inline constexpr int CollectionHit = 3;

// Hits on the pet board.
inline constexpr int PetProjectileHit = 5;
inline constexpr int PetLineBlastHit = 400;

// Power-ups that a match creates.
inline constexpr int CreateMissile = 55;
inline constexpr int CreateLineBlast = 55;
inline constexpr int CreateBomb = 65;
inline constexpr int CreateColorBomb = 325;

// Power-ups that a swap sets off.
inline constexpr int Missile = 50;
inline constexpr int MissileOnLowMoves = 75;
inline constexpr int MissileMissile = 140;
inline constexpr int MissileMissileOnLowMoves = 190;
inline constexpr int BombMissile = 800;
inline constexpr int ColorBombLine = 1000;
inline constexpr int ColorBombMissile = 5000;

inline constexpr int GameWon = 99999;

} // namespace Vorsk::Bot::BotScore
