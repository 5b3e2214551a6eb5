#include "engine/render/figure.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/render/figure_sheet.h"
#include "engine/render/shapes.h"

namespace engine {

FIELDS(FigureKey, time, value)
FIELDS(FigureTrack, turn, x, y, wide, high)
FIELDS(FigureMotion, length, loops, joints)
FIELDS(FigureJoint, name, parent, x, y, turn, parts)
FIELDS(FigureRig, height, reach, colors, joints, motions)
FIELDS(FigureSheet, rig, colors, parts, motions)

namespace {

const std::string Folder = "content/figures/";

template<class T> T Read(const std::string& path)
{
    try {
        return FromJson<T>(ReadFile(path), path);
    } catch (...) {
        LogOnce(LogLevel::Warning, "The figure file " + path + " can't be used: " + Describe(std::current_exception()));
        return {};
    }
}

const FigureSheet& SheetOf(std::string_view name)
{
    static std::map<std::string, std::unique_ptr<FigureSheet>, std::less<>> known;
    if (const auto found = known.find(name); found != known.end()) return *found->second;

    auto sheet = std::make_unique<FigureSheet>(Read<FigureSheet>(Folder + std::string(name) + ".json"));
    sheet->name = name;
    sheet->shape = Read<FigureRig>(Folder + "rigs/" + sheet->rig + ".json");
    for (FigureJoint& joint : sheet->shape.joints) {
        if (const auto own = sheet->parts.find(joint.name); own != sheet->parts.end()) joint.parts = own->second;
    }
    for (const auto& [motion, own] : sheet->motions) sheet->shape.motions[motion] = own;
    return *(known[sheet->name] = std::move(sheet));
}

float ValueAt(const std::vector<FigureKey>& keys, float time, float length, bool loops, float rest)
{
    if (keys.empty()) return rest;
    const auto next = std::ranges::upper_bound(keys, time, {}, &FigureKey::time);
    FigureKey from = next == keys.begin() ? keys.back() : next[-1], to = next == keys.end() ? keys.front() : *next;
    if (!loops && next == keys.begin()) return to.value;
    if (!loops && next == keys.end()) return from.value;
    if (next == keys.begin()) from.time -= length;
    if (next == keys.end()) to.time += length;
    const float share = to.time > from.time ? (time - from.time) / (to.time - from.time) : 1;
    return from.value + (to.value - from.value) * share * share * (3 - 2 * share);
}

// The parts are painted in the rig's colours; a figure has its own in their place.
std::string Recolored(std::string svg, const FigureSheet& sheet)
{
    for (std::size_t at = svg.find('#'); at != svg.npos; at = svg.find('#', at + 1)) {
        for (const auto& [name, painted] : sheet.shape.colors) {
            const auto own = sheet.colors.find(name);
            if (own == sheet.colors.end() || svg.compare(at, painted.size(), painted) != 0) continue;
            svg.replace(at, painted.size(), own->second);
            break;
        }
    }
    return svg;
}

// What is pinned to a joint, as shapes around it.
std::string ShapesAt(const FigureSheet& sheet, const FigureJoint& joint)
{
    std::string shapes;
    for (const std::string& part : joint.parts) {
        const std::string path = Folder + "parts/" + part + ".svg";
        if (FileExists(path)) {
            shapes += WithinSvg(ReadFile(path));
        } else {
            LogOnce(LogLevel::Warning, "The figure \"" + sheet.name + "\" misses its part " + path);
        }
    }
    return Recolored(std::move(shapes), sheet);
}

}

const FigureMotion& FigureSheet::MotionNamed(const std::string& motion) const
{
    static const FigureMotion still;
    if (const auto found = shape.motions.find(motion); found != shape.motions.end()) return found->second;
    LogOnce(LogLevel::Warning, "The figure \"" + name + "\" has no motion \"" + motion + "\"");
    const auto idle = shape.motions.find("idle");
    return idle == shape.motions.end() ? still : idle->second;
}

std::vector<Affine> PlaceJoints(const FigureSheet& sheet, const std::string& motionName, float seconds)
{
    const FigureMotion& motion = sheet.MotionNamed(motionName);
    const std::vector<FigureJoint>& joints = sheet.shape.joints;
    const float time =
        motion.loops && motion.length > 0 ? seconds - motion.length * std::floor(seconds / motion.length) : seconds;

    std::vector<Affine> places(joints.size());
    std::vector<bool> isPlaced(joints.size());
    const auto place = [&](auto& self, std::size_t index) -> const Affine& {
        if (isPlaced[index]) return places[index];
        isPlaced[index] = true;  // first, so that joints that hang on each other end here
        const FigureJoint& joint = joints[index];
        const auto parent = std::ranges::find(joints, joint.parent, &FigureJoint::name);
        const Affine base = parent == joints.end() ? Affine{} : self(self, std::size_t(parent - joints.begin()));

        static const FigureTrack rest;
        const auto found = motion.joints.find(joint.name);
        const FigureTrack& track = found == motion.joints.end() ? rest : found->second;
        const auto value = [&](const std::vector<FigureKey>& keys, float atRest) {
            return ValueAt(keys, time, motion.length, motion.loops, atRest);
        };
        const float angle = (joint.turn + value(track.turn, 0)) * std::numbers::pi_v<float> / 180;
        const Vector2 right{std::cos(angle), std::sin(angle)};
        const Affine own{right * value(track.wide, 1),
                         Vector2{-right.y, right.x} * value(track.high, 1),
                         {joint.x + value(track.x, 0), joint.y + value(track.y, 0)}};
        return places[index] = base.Within(own);
    };
    for (std::size_t i = 0; i < joints.size(); ++i) place(place, i);
    return places;
}

Bitmap DrawPart(const FigureSheet& sheet, const FigureJoint& joint, int pixels)
{
    const std::string reach = std::to_string(int(sheet.shape.reach)), size = std::to_string(int(sheet.shape.reach * 2));
    const std::string svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + size + "\" height=\"" + size +
                            "\" viewBox=\"-" + reach + " -" + reach + " " + size + " " + size + "\">";
    Bitmap whole = DrawShapes(svg + ShapesAt(sheet, joint) + "</svg>", pixels, pixels);
    whole.origin = {pixels / 2.0f, pixels / 2.0f};
    return Trimmed(whole);
}

std::string FigureShapes(std::string_view figure, const std::string& motion, float seconds)
{
    const FigureSheet& sheet = SheetOf(figure);
    const std::vector<Affine> places = PlaceJoints(sheet, motion, seconds);
    std::string shapes;
    for (std::size_t i = 0; i < places.size(); ++i) {
        const auto& [right, down, origin] = places[i];
        shapes += "<g transform=\"matrix(";
        for (const float value : {right.x, right.y, down.x, down.y, origin.x, origin.y}) {
            shapes += std::to_string(value) + " ";
        }
        shapes += ")\">" + ShapesAt(sheet, sheet.shape.joints[i]) + "</g>";
    }
    return shapes;
}

FigurePose::FigurePose(std::string_view figure, std::string_view motion, float seconds)
    : _sheet(&SheetOf(figure)), _motion(motion), _seconds(seconds)
{
}

bool FigurePose::Has(std::string_view figure, std::string_view motion)
{
    return SheetOf(figure).shape.motions.contains(std::string(motion));
}

float FigurePose::Length(std::string_view figure, std::string_view motion)
{
    return SheetOf(figure).MotionNamed(std::string(motion)).length;
}

}
