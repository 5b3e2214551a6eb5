/*
 * Turns HTML into label markup in a single pass. The constructor hands each "<" to ReadTag and all
 * else to ReadText, and both append to _text. Every reader must move _at forward, or the loop
 * would never end. Tags that ReadTag doesn't know vanish, while the text between them stays.
 */
#include "game/ui/page_text.h"

#include <charconv>
#include <utility>

#include "engine/core/text.h"

namespace Orvane {

namespace {

class Page {
public:
    explicit Page(std::string_view html) : _html(html)
    {
        while (_at < _html.size()) _html[_at] == '<' ? ReadTag() : ReadText();
    }
    std::string Text() { return Trim(_text); }

private:
    void ReadTag()
    {
        // Comments come first because they may contain a ">", which would end an ordinary tag too
        // early.
        if (_html.substr(_at).starts_with("<!--")) return SkipTo("-->");
        // A tag that is never closed reaches to the end of the page; the second min keeps _at from
        // passing it.
        const auto end = std::min(_html.find('>', _at), _html.size());
        const auto tag = _html.substr(_at + 1, end - _at - 1);
        _at = std::min(end + 1, _html.size());

        const bool isEnd = tag.starts_with('/');
        // isEnd counts as 0 or 1 here, so "/b" loses its slash and "b" stays as it is.
        const auto rest = tag.substr(isEnd);
        const auto name = ToLower(rest.substr(0, rest.find_first_of(" \t\r\n/")));
        if (name == "script" || name == "style" || name == "head" || name == "title") {
            // The content goes too, up to and including the closing tag. If that is missing, the
            // rest of the page is dropped.
            if (!isEnd) SkipTo("</" + name + ">");
        } else if (name == "br") {
            _text += '\n';
        } else if (name.size() == 2 && name[0] == 'h' && name[1] >= '1' && name[1] <= '6') {
            if (!isEnd) Leave(2);
            _text += isEnd ? "</b></size>" : "<size=36><b>";
            // Called after the closing tags are written, so that the line end stands outside the
            // large type.
            if (isEnd) Leave(1);
        } else if (name == "b" || name == "strong") {
            _text += isEnd ? "</b>" : "<b>";
        } else if (name == "li") {
            Leave(1);
            if (!isEnd) _text += "・";
        } else if (name == "p") {
            Leave(2);
        } else if (name == "div" || name == "tr" || name == "ul" || name == "ol" || name == "table") {
            Leave(1);
        } else if (name == "td" || name == "th") {
            // A wide blank parts the cells. The first cell of a row gets none, since the row has
            // just begun a new line.
            if (!isEnd && !_text.empty() && _text.back() != '\n') _text += "　";
        } else if (name == "img") {
            _text += AttributeOf(rest, "alt");
        } else if (name == "a") {
            ReadLink(isEnd ? "" : AttributeOf(rest, "href"));
        }
    }

    void ReadLink(const std::string& address)
    {
        // Links don't nest: an open one is closed before the next begins. A closing tag without an
        // open link writes nothing.
        if (std::exchange(_isInLink, false)) _text += "</color></link>";
        if (address.empty()) return;
        _text += "<link=" + address + "><color=blue>";
        _isInLink = true;
    }

    // Blanks and line ends are one blank, as everywhere in HTML.
    void ReadText()
    {
        // Single bytes are enough: no byte of a longer UTF-8 character equals "&" or a blank.
        const char c = _html[_at];
        if (c == '&') return ReadCharacter();
        ++_at;
        if (c != ' ' && c != '\t' && c != '\r' && c != '\n') {
            _text += c;
        } else if (!_text.empty() && _text.back() != ' ' && _text.back() != '\n') {
            _text += ' ';
        }
    }

    void ReadCharacter()
    {
        const auto end = _html.find(';', _at);
        // The longest number allowed, "&#x10FFFF;", has its semicolon 9 bytes after the "&".
        // Anything farther away means that the "&" is plain text.
        if (end == _html.npos || end - _at > 9) {
            _text += _html[_at++];
            return;
        }
        const auto name = _html.substr(_at + 1, end - _at - 1);
        // A "<" of the text would begin a tag of the label.
        static constexpr std::pair<std::string_view, std::string_view> known[] = {
            {"amp", "&"}, {"lt", "＜"}, {"gt", "＞"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", " "}};
        for (const auto& [written, meant] : known) {
            if (name != written) continue;
            _text += meant;
            _at = end + 1;
            return;
        }
        // Stays 0 if no number can be read, which the check below refuses; the "&" is then kept as
        // written. "&#x41;" gives the digits "41", read as hex 65, an "A".
        std::uint32_t code = 0;
        const bool isHex = name.starts_with("#x");
        const auto digits = name.substr(std::min<std::size_t>(isHex ? 2 : 1, name.size()));
        std::from_chars(digits.data(), digits.data() + digits.size(), code, isHex ? 16 : 10);
        if (!name.starts_with('#') || code < ' ' || code > 0x10FFFF) {
            _text += _html[_at++];
            return;
        }
        AppendUtf8(_text, code == '<' ? U'＜' : char32_t{code});
        _at = end + 1;
    }

    static std::string AttributeOf(std::string_view tag, std::string_view name)
    {
        // Searched in lower case but cut from the original, so that an address keeps its capitals.
        // Both must have the same length for the position to fit.
        auto at = ToLower(tag).find(std::string(name) + "=");
        if (at == std::string::npos) return "";
        tag = tag.substr(at + name.size() + 1);
        const bool isQuoted = tag.starts_with('"') || tag.starts_with('\'');
        // Without a closing quote or a blank the value runs to the end of the tag.
        const auto end = isQuoted ? tag.find(tag[0], 1) : tag.find(' ');
        return Replace(tag.substr(isQuoted, std::min(end, tag.size()) - isQuoted), "&amp;", "&");
    }

    // The mark must be in lower case, as it is sought in a lowered copy. _at ends up behind it, or
    // at the end of the page.
    void SkipTo(const std::string& mark)
    {
        const auto found = ToLower(_html.substr(_at)).find(mark);
        _at = found == std::string::npos ? _html.size() : _at + found + mark.size();
    }

    void Leave(int lines)  // at least so many line ends before what follows
    {
        while (!_text.empty() && _text.back() == ' ') _text.pop_back();
        if (_text.empty()) return;
        // Line ends already there count, so neighbouring blocks don't add up: after "a" and one
        // line end, Leave(2) adds just one more.
        for (std::size_t i = _text.size(); i > 0 && _text[i - 1] == '\n'; --i) --lines;
        for (; lines > 0; --lines) _text += '\n';
    }

    std::string_view _html;
    std::size_t _at = 0;
    std::string _text;
    bool _isInLink = false;
};

}

std::string PageText(std::string_view html) { return Page(html).Text(); }

}
