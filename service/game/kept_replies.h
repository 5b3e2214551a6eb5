#pragma once

#include <optional>
#include <string>

#include "engine/core/date_time.h"
#include "service/names.h"
#include "service/store/database.h"

namespace service {

// What was answered lately, for devices that heard nothing and ask again. They fill one table after the other, each for
// some minutes. So what has grown old needn't be picked out among the new ones.
class KeptReplies {
public:
    explicit KeptReplies(Database& database);

    struct Reply {
        std::string Function;
        std::string Body;
    };
    std::optional<Reply> Find(const std::string& player, const std::string& id);
    void Keep(const std::string& player, const std::string& id, const Reply& reply, DateTime now);

    void Tidy(DateTime now);  // before each call, apart from it

private:
    Database& _database;
    std::int64_t _tidied = 0;  // the last time
};

}
