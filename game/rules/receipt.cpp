/*
 * Writes a receipt as JSON inside a second JSON that also holds an HMAC-SHA256 of the inner text.
 * ReadReceipt computes it again over that text exactly as it arrived, and parses the receipt only
 * if both agree.
 */
#include "game/rules/receipt.h"

#include "engine/core/digest.h"
#include "engine/core/encoding.h"
#include "engine/core/exception.h"
#include "engine/core/json.h"

namespace Orvane::Rules {

FIELDS(Receipt, TransactionID, ProductID, PlayerID)

namespace {

struct SignedReceipt {
    std::string Receipt;
    std::string Signature;
};
FIELDS(SignedReceipt, Receipt, Signature)

std::string SignatureOf(std::string_view text, std::string_view key)
{
    return ToHex(HmacSha256(BytesOf(key), BytesOf(text)));
}

}

std::string Sign(const Receipt& receipt, std::string_view key)
{
    // Made once and used for both the signature and the content, which must match byte for byte.
    const auto text = ToJson(receipt);
    return ToJson(SignedReceipt{text, SignatureOf(text, key)});
}

std::optional<Receipt> ReadReceipt(std::string_view text, std::string_view key)
{
    try {
        const auto paper = FromJson<SignedReceipt>(text);
        // HMAC would accept an empty key, so it is turned down here.
        if (key.empty() || paper.Signature != SignatureOf(paper.Receipt, key)) return std::nullopt;
        return FromJson<Receipt>(paper.Receipt);
    } catch (const FormatException&) {
        return std::nullopt;
    }
}

}
