#pragma once

#include <optional>
#include <string>

#include "game/rules/items.h"
#include "service/game/call.h"

// What players receive and pay.
namespace service {

using Rules::Gathered;
using Rules::MakeItem;

int& CountOf(std::vector<UserCount>& counts, const std::string& id);  // an unknown id is entered with 0

// Into the player's bags. What doesn't fit waits in a new mail.
void Give(Call& call, const AnyItem& item);
void Give(Call& call, const std::vector<AnyItem>& items);
bool Fits(Call& call, const std::vector<AnyItem>& items);  // all of them together

// It expires after so many days, or as many as the settings say.
void SendMail(Call& call, const std::string& subject, const std::string& body, std::vector<AnyItem> attachments,
              std::optional<int> days = std::nullopt);

// Refused if there are too few.
void PayOrbs(Call& call, int count);  // free ones first, bought ones last
void PayCoins(Call& call, int count);
void PayMaterial(Call& call, const std::string& id, int count);
void Pay(Call& call, ItemType type, const std::string& id, std::int64_t count);  // what a shop asks for

}
