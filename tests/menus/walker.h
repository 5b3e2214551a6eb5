#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "tests/menus/screen_reader.h"
#include "tests/support/record.h"
#include "tools/journey/hand.h"

// Somebody who goes through the menus and tells after each tap what it has changed on the screen.
class Walker {
public:
    Walker(tools::Hand& hand, const std::string& record) : _hand(hand), _record(record) {}

    void Arrive();  // he knows what is there, and tells only what becomes of it
    bool Tap(const std::string& name);
    void Drag(const std::string& name, const std::string& to);  // held first, so that it comes loose

    // Taps whatever shows in this menu and in the dialogs over it, each thing once. Where a tap leads to another menu
    // he comes back at once, unless that is one of the `others`. False if the way back led elsewhere.
    bool TryEverything(const std::set<std::string>& others = {});

    void Look(const std::string& step);  // tells it, and what is different since the last look

private:
    struct Choice {
        engine::Ref<engine::Entity> thing;
        std::string screen, key, look;
        bool isTab = false;
        int newExits = 0;  // of a dialog, which haven't been taken yet
    };
    std::optional<Choice> Choose(const std::string& start, const std::set<std::string>& others) const;
    void Touch(const engine::Ref<engine::Entity>& thing, double seconds = 1.0 / 60);
    std::string Menu() const;
    bool IsAt(const std::string& menu) const;
    void Settle();
    std::vector<SeenScreen> Read() const;
    void Tell(const SeenScreen& screen, bool isNew);

    tools::Hand& _hand;
    Record _record;
    std::vector<SeenScreen> _now;
    std::set<std::string> _open;
    std::map<std::string, std::vector<std::string>> _known;  // of each screen, as it was told last
    std::set<std::string> _tried, _triedHere;
    std::map<std::string, std::string> _openers;  // the tap that led to each dialog
    std::map<std::string, int> _returns;          // for its other ways out
};
