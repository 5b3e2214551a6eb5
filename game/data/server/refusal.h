#pragma once

namespace Orvane::Server {

// Why the services refuse a call, of which then nothing remains. The game shows its own text for each code and decides
// by it whether the player stays on his screen.
enum class Refusal {
    TicketNotAccepted = -999997,
    Maintenance = -999993,
    AppTooOld = -2112618486,
    AccountBanned = -2112618490,

    SessionOver = 11001,    // the player has logged in anew, perhaps elsewhere
    NotUnderstood = 11002,  // unreadable, or it names what isn't there
    NotRunning = 11011,     // the time of what it asks for is over
    ClockIsWrong = 11012,   // of the machine that the services run on, which mostly is the player's own
    NotPossible = 14022,    // anything else that the player can get over

    TooFewTickets = 14005,
    TooFewPoints = 14006,
    TooFewMaterials = 14007,
    HighestLevel = 14008,  // for now: the next evolution raises it
    HighestEvolution = 14009,
    LevelTooLow = 14010,  // to evolve
    HighestBurst = 14011,
    HighestSkillLevel = 14012,
    TooFewCoins = 14019,
    TooFewOrbs = 14020,
    TooFewItems = 15012,

    AgeIsSet = 11008,  // until the next month
    PassIsOwned = 15004,
    HighestTier = 15007,
    ReceiptNotAccepted = 15008,
    SoldOut = 15010,
    MonthlyLimit = 15011,
    PlayerLevelTooLow = 15014,
    ShopClosed = 15015,  // for money

    QuestLocked = 16005,
    QuestOver = 16006,

    AlreadyFollowed = 18007,
    TooManyFollows = 18008,
    TooManyFollowers = 18009,
    UnknownPlayer = 18011,

    TeamNotMade = 18000,
    UnknownTeam = 18001,
    AskLater = 18012,    // he has been sent away, or too many others wait
    NobodyAsks = 26002,  // to join: he has given up meanwhile
    NameTooLong = 14018,
};

// What was asked for has been looked at. Any other refusal says nothing of it, and one may ask again later.
constexpr bool IsFinal(Refusal why) { return why > Refusal::SessionOver; }

}
