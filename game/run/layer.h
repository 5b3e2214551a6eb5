#pragma once

#include "engine/physics/physics.h"
#include "framework/names.h"

// Who can meet whom in a run. Templates and tables say the names, code says Layer::Ground and LayerBit(Layer::Ground).
namespace Orvane::Layer {

constexpr int Default = 0;  // what a block puts up for players to touch
constexpr int Ground = 1;
constexpr int Player = 2;
constexpr int PlayerAttack = 3;
constexpr int AutoAttack = 4;
constexpr int PlayerBuff = 5;
constexpr int PaceMaker = 6;
constexpr int Enemy = 7;
constexpr int EnemyAttack = 8;
constexpr int BossAttack = 9;
constexpr int EnemyBuff = 10;
constexpr int Obstacle = 11;
constexpr int Gate = 12;
constexpr int Item = 13;
constexpr int Synchro = 14;
constexpr int UI = 15;

}
