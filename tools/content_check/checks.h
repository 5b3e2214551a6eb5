#pragma once

namespace Orvane {

class ContentTables;

void CheckReferences(ContentTables& tables);  // ids lead to a row, and never round in a circle
void CheckNames(ContentTables& tables);       // sounds and menus that content or code names are there
void CheckFights(ContentTables& tables);      // bosses have what they attack with, and the effects of skills can come
void CheckMet(ContentTables& tables);         // what enemies and heroes can do is met by somebody
void CheckFiles(ContentTables& tables);       // pictures and templates that rows name are there
void CheckCourses(ContentTables& tables);     // blocks are fair, and every journey ends
void CheckValues(ContentTables& tables);      // dates, weights, lists and curves make sense
void CheckTemplates(ContentTables& tables);   // they can be read, and all that their components need is there

}
