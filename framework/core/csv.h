#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/names.h"

namespace Brindle {

// Rows of separated fields. There is no quoting: every separator splits, and \n stands for a line break in a field.
class CSV {
public:
    explicit CSV(std::string_view text = "", char separator = ',', bool headerEnable = true);
    CSV(std::string_view text, bool headerEnable) : CSV(text, ',', headerEnable) {}

    char Separetor;
    bool HeaderEnable;  // the first line names the columns, and every row has as many fields
    std::vector<std::string> Headers;
    std::vector<std::vector<std::string>> Rows;

    void Parse(std::string_view text);  // adds to the rows
    int Count() const { return static_cast<int>(Rows.size()); }
    int GetColumnIndex(const std::string& name) const;  // the last of that name, -1 if there is none
    bool HasColumn(const std::string& name) const;
    const std::string& GetWord(int row, int column) const;
    std::string GetWord(int row, const std::string& column) const;  // empty without such a column

private:
    void ParseLine(const std::string& line);
};

}
