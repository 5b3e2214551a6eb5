#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "framework/names.h"

// The proof that something was paid for in the store that stands in on a desktop. That store writes it, the services
// read it, and both have the key from Configurations/LocalStore.
namespace Orvane::Rules {

struct Receipt {
    std::string TransactionID;  // of this payment and no other, ever
    std::string ProductID;
    std::string PlayerID;  // who has ordered it
};

std::string Sign(const Receipt& receipt, std::string_view key);
std::optional<Receipt> ReadReceipt(std::string_view text, std::string_view key);  // none for what wasn't signed with it

}
