#pragma once

#include <vector>

#include "framework/app/behaviour.h"
#include "game/combat/state_manager.h"

namespace Orvane {

class IStatusesManager;

// The timed states of who leads a party, or of a boss, as a row of small signs: one for each kind, five at a time. One
// that will soon end blinks. A hero's are gone while he is close to a boss, whose shields and marks hang there.
class PlayerUIStateIconController : public BrindleBehaviour {
public:
    static constexpr int Icon_Showing_Per_Page = 5;
    static constexpr float Icon_Blink_Start_Second = 3;
    static constexpr float Icon_Blink_Interval_Second = 0.2f;
    enum class ParentType { Character, Enemy };  // in the world, or on the screen

    void Initialize(const IStatusesManager& manager, const Ref<Entity>& iconParent, ParentType type);
    void Clear();
    int Count() const;  // of icons, on all pages

protected:
    void OnUpdate() override;

private:
    struct Kind {
        StatePtr state;  // the first of its kind
        int count = 1;
        Ref<Entity> icon;  // some have none
    };
    void Follow(const Ref<Status>& status);
    void Add(const StatePtr& state);
    void Remove(const State& state);
    bool IsShown(const State& state) const;
    Ref<Entity> SpawnIcon(const State& state) const;
    void LayOut();
    bool IsAmongMarks() const;
    void Blink(const Kind& kind) const;

    const IStatusesManager* _manager = nullptr;
    Ref<Entity> _parent;
    ParentType _type = ParentType::Character;
    std::vector<Kind> _kinds;
    int _page = 0;
    bool _turnsPages = false;
    bool _givesWay = false;  // to what hangs before a boss
    float _untilNextPage = 0;
    Life _following;
    Life _states;  // of who leads now
};

}
