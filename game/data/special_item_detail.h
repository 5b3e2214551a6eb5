/*
 * Lets callers read these display texts through static getters, without holding an object
 * themselves. Each getter calls Instance anew and returns a reference to a string inside the
 * object it gets, so no text is copied on the way.
 */
#pragma once

#include <string>

namespace Orvane {

// How the game calls what is counted without an id: coins, orbs, pass points and what fills up the tokens.
struct SpecialItemDetail {
    static constexpr const char* Path = "Configurations/SpecialItemDetail";

    std::string GoldShowName;
    std::string GoldDescription;
    std::string OrbShowName;
    std::string OrbDesctiption;
    std::string PassPointName;
    std::string PassPointDescription;
    std::string TokenRecoverShowName;
    std::string TokenRecoverShowDescription;

    static const SpecialItemDetail& Instance();

    // A getter can't share its name with a field of the same struct, so GoldName returns
    // GoldShowName and the others differ likewise.
    static const std::string& GoldName() { return Instance().GoldShowName; }
    static const std::string& GDescription() { return Instance().GoldDescription; }
    static const std::string& OrbName() { return Instance().OrbShowName; }
    static const std::string& OrbDesctiptions() { return Instance().OrbDesctiption; }
    static const std::string& GetPassPointName() { return Instance().PassPointName; }
    static const std::string& GetPassPointDesscription() { return Instance().PassPointDescription; }
    static const std::string& TokenRecoverName() { return Instance().TokenRecoverShowName; }
    static const std::string& TokenRecoverDescription() { return Instance().TokenRecoverShowDescription; }
};

}
