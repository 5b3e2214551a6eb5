#pragma once

#include <cstdint>
#include <exception>
#include <string>

#include "engine/core/date_time.h"
#include "game/data/item.h"

namespace Orvane {

struct UserStatus;

// Texts that many screens show, and small conversions.
namespace EtcHelper {

std::string UIDisplayTimespan(TimeSpan sinceDeadline);  // negative while time remains
bool EndsSoon(DateTime end);  // what is always there has an end far away, which is nobody's business
std::string GetLastLoginTimeText(DateTime time, DateTime nowTime);
std::string ByteToDataSizeString(std::uint64_t count);
std::string CountText(std::int64_t count, std::int64_t most = 99999);  // "12,345"; of more there is "99,999+"
std::string ProgressText(std::int64_t done, std::int64_t all);         // "96,930/104,520"
std::string GetGText(const UserStatus& status);                        // asked by nobody yet

// The row of a skill on a level; levels run from 1 to 99.
std::string GetSkillID(const std::string& baseID, int LV);
constexpr int GetSkillIDWithoutLevel(int skillID) { return skillID / 10; }

constexpr float FrameToSecond(int frame) { return static_cast<float>(frame) / 60; }

// What a typed character becomes in a code of letters and digits; 0 refuses it.
char32_t OnValidateInput(const std::string& text, int index, char32_t addedChar);
char32_t OnValidateName(const std::string& text, int index, char32_t addedChar);  // of a name that others read

bool CanShowItemDialog(ItemType type);

void CopyToClipboard(const std::string& text);
void OutExceptionLog(const std::string& title, const std::exception_ptr& exception);  // under the title

// 10 characters from the system's secure source.
std::string GetAccountBindPassword();

}

}
