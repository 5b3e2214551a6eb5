/*
 * Loads the tables of a folder, runs all groups of checks on them and returns the faults in the
 * order found, those from reading first.
 */
#include "tools/content_check/content_check.h"

#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"

namespace Orvane {

std::string ContentFault::Text() const
{
    std::string text = File;
    // Empty parts leave no comma behind: a fault of a whole file reads "file: message".
    for (const auto& part : {Row, Column}) text += part.empty() ? "" : ", " + part;
    return text + ": " + Message;
}

std::vector<ContentFault> CheckContent(const std::string& folder)
{
    ContentTables tables(folder);
    CheckReferences(tables);
    CheckNames(tables);
    CheckFiles(tables);
    CheckValues(tables);
    CheckCourses(tables);
    CheckFights(tables);
    CheckMet(tables);
    CheckTemplates(tables);
    return tables.Faults();
}

}
