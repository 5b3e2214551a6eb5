#include "game/ui/hero_words.h"

#include <map>

#include "engine/app/content.h"
#include "engine/rx/time.h"
#include "engine/ui/label.h"

namespace Orvane {

FIELDS(HeroWords, Words)

namespace {

struct HeroGreetings {
    std::map<std::string, std::string> Greetings;  // by their ids
};
FIELDS(HeroGreetings, Greetings)

}

void HeroWords::Say(const std::string& characterID)
{
    const auto& greetings = Settings<HeroGreetings>("Configurations/HeroGreetings").Greetings;
    const auto greeting = greetings.find(characterID);
    _ends = Subscription();
    SetActive(false);  // so that it appears anew
    if (greeting == greetings.end()) return;
    Words->SetText(greeting->second);
    SetActive(true);
}

void HeroWords::SayBriefly(const std::string& characterID)
{
    constexpr double read = 3.5;
    Say(characterID);
    _ends = Timer(read, Clock::Real).Subscribe([this](std::int64_t) { SetActive(false); });
}

}
