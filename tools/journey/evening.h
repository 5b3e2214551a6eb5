#pragma once

#include <string>

#include "game/data/user/user_character.h"
#include "tools/journey/hand.h"

namespace Orvane::Models {
struct Quest;
}

namespace tools {

// Somebody who spends an evening with the game and goes where it points: he takes what waits behind each mark, draws
// when he can, makes the three best of his heroes stronger, borrows a fourth, and runs what comes next. What he can't
// do yet he prepares for. He begins at home and ends there, and tells of each run in a line.
class Evening {
public:
    Evening(Hand& hand, std::string shots);  // a folder for pictures, or none

    void Spend(int runs);

private:
    // ---- At home
    void TakeWhatWaits();
    void TakeMail();
    void TakeMissions();
    void TakePass();
    void Draw();
    bool Roll(bool canPay);
    void MeetWhoCame();
    void RaiseHeroes();
    void Raise(const std::string& id);
    void Feed();
    void OpenPanels(const std::string& id);
    void Awaken(const std::string& id);
    void Teach();

    // ---- A quest
    std::string ChooseQuest() const;
    void Find(const std::string& quest);
    void ChooseParty();
    void Borrow();
    void Start();
    void Run();
    void Tell(const std::string& quest) const;

    // ---- Moving about
    template<class F> void Visit(const std::string& door, const std::string& menu, F what);
    void Calm();  // until nothing more comes by itself
    void TakeAll(const std::string& button);
    void Shoot(const std::string& what);

    Hand& _hand;
    std::string _shots;
    int _run = 0;
    int _lost = 0;  // in a row
};

}
