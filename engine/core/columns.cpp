/*
 * Builds the field list for a row of equal elements, with a name and an offset for each copy.
 */
#include "engine/core/columns.h"

#include <deque>

namespace engine {

std::string ByLetter(std::size_t index)
{
    // Index 27 gives B as the last letter and 27 / 26 - 1 = 0 for the rest, so "AB".
    const std::string last(1, static_cast<char>('A' + index % 26));
    return index < 26 ? last : ByLetter(index / 26 - 1) + last;
}

std::string ByNumber(std::size_t index) { return std::to_string(index + 1); }

std::vector<Field> ColumnFields(const FieldTable& element, std::size_t size, std::size_t count,
                                std::string (*suffix)(std::size_t))
{
    static std::deque<std::string> names;  // field tables live as long as the process, and refer to them
    std::vector<Field> fields;
    for (std::size_t i = 0; i < count; ++i) {
        for (auto field : element.All()) {
            // A deque leaves its strings in place as it grows, so names handed out earlier stay
            // valid.
            field.name = names.emplace_back(std::string(field.name) + suffix(i));
            field.offset += static_cast<std::ptrdiff_t>(i * size);
            fields.push_back(field);
        }
    }
    return fields;
}

}
