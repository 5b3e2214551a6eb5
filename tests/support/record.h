#pragma once

#include <string>

// What a test has to tell, line by line, is compared with tests/records/NAME.txt. It is a net under what no test asks
// for by itself: a number that is off by one changes a line. Whoever changes a line on purpose has it written anew by
// RECORD=1 and reads the difference before it is committed.
class Record {
public:
    explicit Record(std::string name) : _name(std::move(name)) {}
    Record(const Record&) = delete;
    ~Record();  // compares

    void Says(const std::string& line) { _told += line + "\n"; }

private:
    std::string _name, _told;
};
