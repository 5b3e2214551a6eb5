/*
 * Turns separated text into named columns and rows of fields, and finds a field by position or by
 * column name. Parse takes the names off the first line if there are any and hands the remaining
 * lines to ParseLine. Lookup by name goes through Headers to an index.
 */
#include "framework/core/csv.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace Brindle {

CSV::CSV(std::string_view text, char separator, bool headerEnable) : Separetor(separator), HeaderEnable(headerEnable)
{
    if (!text.empty()) Parse(text);
}

void CSV::Parse(std::string_view text)
{
    auto lines = Split(Replace(Trim(text), "\r", ""), "\n");
    auto line = lines.begin();
    // A further call replaces Headers but keeps the rows that are already there.
    if (HeaderEnable) Headers = Split(*line++, std::string_view(&Separetor, 1));
    for (; line != lines.end(); ++line) ParseLine(*line);
}

void CSV::ParseLine(const std::string& line)
{
    if (IsBlank(line)) return;
    // The two characters \n turn into a line break only now, when the lines are already apart.
    auto fields = Split(Replace(line, "\\n", "\n"), std::string_view(&Separetor, 1));
    if (HeaderEnable && fields.size() != Headers.size()) {
        throw ArgumentException("Elements length missmatch. (Text=\"" + line + "\")");
    }
    Rows.push_back(std::move(fields));
}

int CSV::GetColumnIndex(const std::string& name) const
{
    // The search runs from the back: for "a,b,a", "a" gives 3 - 1 = 2, and a missing name gives 0
    // - 1 = -1.
    const auto found = std::find(Headers.rbegin(), Headers.rend(), name);
    return static_cast<int>(Headers.rend() - found) - 1;
}

bool CSV::HasColumn(const std::string& name) const
{
    if (!HeaderEnable) throw InvalidOperationException("The columns have no names.");
    return GetColumnIndex(name) >= 0;
}

const std::string& CSV::GetWord(int row, int column) const
{
    if (row < 0 || row >= Count() || column < 0 || column >= static_cast<int>(Rows[row].size())) {
        throw IndexOutOfRangeException(Format("There is no field {1} in row {0}.", row, column));
    }
    return Rows[row][column];
}

std::string CSV::GetWord(int row, const std::string& column) const
{
    return HasColumn(column) ? GetWord(row, GetColumnIndex(column)) : "";
}

}
