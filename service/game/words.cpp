#include "service/game/words.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/rules/writable.h"

namespace service {

namespace {

char32_t Plain(char32_t character)
{
    if (character >= U'！' && character <= U'～') character -= U'！' - U'!';
    if (character >= U'ァ' && character <= U'ヶ') character -= U'ァ' - U'ぁ';
    if (character >= U'A' && character <= U'Z') character += U'a' - U'A';
    return character;
}

std::string Plain(std::string_view text)
{
    std::string plain;
    for (std::size_t at = 0; at < text.size();) {
        const auto character = NextCharacter(text, at);
        if (character > U' ' && character != U'　') AppendUtf8(plain, Plain(character));
    }
    return plain;
}

}

Server::ValidateResponse Validate(const Content& game, const Server::ValidateRequest& asked)
{
    Server::ValidateResponse reply;
    for (const char c : Trim(asked.Text)) {
        if (static_cast<unsigned char>(c) >= ' ') reply.Text += c;  // a name has one line
    }
    const auto plain = Plain(reply.Text);
    const auto holds = [&](const std::string& word) { return plain.find(Plain(word)) != std::string::npos; };
    reply.Approval = !plain.empty() && Rules::IsWritable(reply.Text) && std::ranges::none_of(game.BannedWords, holds);
    return reply;
}

}
