/*
 * Turns escapes written out in a text into the characters they mean, as UTF-8. Other bytes are
 * copied singly, which leaves longer UTF-8 characters whole, as no byte inside them equals a
 * backslash.
 */
#include "game/data/helpers/util.h"

#include "engine/core/encoding.h"
#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "framework/names.h"

namespace Orvane {

std::string Util::checkUtf16(std::string_view _str)
{
    // The doubled backslashes match the four written characters, not a real line break.
    const auto text = Replace(_str, "\\r\\n", "\n");
    std::string result;
    std::u16string escaped;  // neighbours may be the two halves of one character
    for (std::size_t at = 0; at < text.size();) {
        if (text.compare(at, 2, "\\u") != 0) {
            // Plain text ends a run of escapes, so the collected units go out before it.
            result += ToUtf8(std::exchange(escaped, {}));
            result += text[at++];
            continue;
        }
        int unit = 0;
        for (std::size_t i = at + 2; i < at + 6; ++i) {
            // A text that breaks off within an escape counts as damaged too.
            const int digit = i < text.size() ? HexValue(text[i]) : -1;
            if (digit < 0) throw FormatException("damaged escape in the text: " + text);
            unit = unit * 16 + digit;
        }
        escaped += static_cast<char16_t>(unit);
        at += 6;
    }
    // Escapes at the very end have no plain character after them to send them out.
    return result + ToUtf8(escaped);
}

}
