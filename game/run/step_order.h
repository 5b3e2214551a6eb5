#pragma once

// In which order the objects of a run take a physics step. The course moves first, so that everybody else sees the same
// ground; what is thrown comes last, so that it meets everybody where they are. Touches are told after all of them.
namespace Orvane::StepOrder {

constexpr int Course = -100;  // pace makers, then the stage under them
constexpr int Players = -20;
constexpr int Enemies = -10;
constexpr int Gimmicks = -5;
constexpr int Thrown = 10;

}
