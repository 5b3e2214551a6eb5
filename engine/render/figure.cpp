#include "engine/render/figure.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/app/content.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/render/figure_sheet.h"
#include "engine/render/shapes.h"

namespace engine {

FIELDS(FigureKey, time, value)
FIELDS(FigureTrack, turn, x, y, wide, high)
FIELDS(FigureMotion, length, loops, stays, joints)
FIELDS(FigureJoint, name, parent, x, y, turn, hangs, parts, only)
FIELDS(FigureRig, like, height, reach, colors, instead, joints, motions)
FIELDS(FigureSheet, rig, colors, parts, motions)

namespace {

FigureRig ReadRig(const std::string& name)
{
    FigureRig rig;
    ReadContentRecord("figures", "rigs/" + name, TypeOf<FigureRig>(), &rig);
    if (rig.like.empty()) return rig;
    for (auto& [motion, shared] : ReadRig(rig.like).motions) {
        const auto [own, isNew] = rig.motions.try_emplace(motion, shared);
        if (!isNew) own->second.joints.merge(shared.joints);
    }
    return rig;
}

const FigureSheet& SheetOf(std::string_view name)
{
    static std::map<std::string, std::unique_ptr<FigureSheet>, std::less<>> known;
    if (const auto found = known.find(name); found != known.end()) return *found->second;

    auto sheet = std::make_unique<FigureSheet>();
    const std::size_t side = std::min(name.find(':'), name.size());
    ReadContentRecord("figures", name.substr(0, side), TypeOf<FigureSheet>(), sheet.get());
    sheet->name = name;
    if (side < name.size()) sheet->rig += "-" + std::string(name.substr(side + 1));
    sheet->shape = ReadRig(sheet->rig);
    for (FigureJoint& joint : sheet->shape.joints) {
        if (const auto own = sheet->parts.find(joint.name); own != sheet->parts.end()) joint.parts = own->second;
        for (std::string& part : joint.parts) {
            const auto other = sheet->shape.instead.find(part);
            if (other != sheet->shape.instead.end()) part = other->second;
        }
        std::erase(joint.parts, "");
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
    for (const std::string& part : joint.parts) shapes += ReadShapes("figures/parts/" + part + ".svg");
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

std::vector<Affine> PlaceJoints(const FigureSheet& sheet, const std::string& motionName, float seconds,
                                const FigureSlip& slip)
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
        const bool isThere = joint.only.empty() || std::ranges::find(joint.only, motionName) != joint.only.end();
        if (!isThere) return places[index] = Affine{{}, {}, base.origin};
        static const FigureSlip fast;
        const FigureSlip& loose = joint.name == slip.joint ? slip : fast;
        const float angle = (joint.turn + value(track.turn, 0) + loose.turn) * DegreesToRadians;
        const Vector2 right{std::cos(angle), std::sin(angle)};
        const Affine own{right * value(track.wide, 1) * loose.wide,
                         Vector2{-right.y, right.x} * value(track.high, 1),
                         {joint.x + value(track.x, 0) + loose.x, joint.y + value(track.y, 0) + loose.y}};
        if (joint.hangs) {
            return places[index] = {own.right * base.right.Length(), own.down * base.down.Length(), base(own.origin)};
        }
        return places[index] = base(own);
    };
    for (std::size_t i = 0; i < joints.size(); ++i) place(place, i);
    return places;
}

static Bitmap DrawPart(const std::string& shapes, float reach, int pixels)
{
    const auto draw = [&](Vector2 corner, Vector2 size, float scale) {
        const std::string wide = std::to_string(size.x), high = std::to_string(size.y);
        const std::string svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + wide + "\" height=\"" + high +
                                "\" viewBox=\"" + std::to_string(corner.x) + " " + std::to_string(corner.y) + " " +
                                wide + " " + high + "\">" + shapes + "</svg>";
        Bitmap drawn = DrawShapes(svg, int(std::lround(size.x * scale)), int(std::lround(size.y * scale)));
        drawn.origin = -corner * scale;
        return drawn;
    };
    // Most parts fill little of the space they may take. A rough sketch tells where they are.
    const float rough = 0.25f, scale = pixels / (2 * reach);
    const Bitmap sketch = Trimmed(draw({-reach, -reach}, {2 * reach, 2 * reach}, rough));
    const Vector2 corner = (-sketch.origin - Vector2{1, 1}) / rough;
    const Vector2 size = Vector2{sketch.width + 2.0f, sketch.height + 2.0f} / rough;
    return draw(corner, size, scale);
}

Draft DraftPart(const FigureSheet& sheet, const FigureJoint& joint, int pixels)
{
    return {[pixels, reach = sheet.shape.reach, shapes = ShapesAt(sheet, joint)] {
                return DrawPart(shapes, reach, pixels);
            },
            pixels, pixels};
}

std::string FigureShapes(std::string_view figure, const std::string& motion, float seconds, std::string_view joints)
{
    const FigureSheet& sheet = SheetOf(figure);
    const std::vector<std::string> wanted = Split(joints, " ", true);
    const std::vector<Affine> places = PlaceJoints(sheet, motion, seconds);
    std::string shapes;
    for (std::size_t i = 0; i < places.size(); ++i) {
        const FigureJoint& joint = sheet.shape.joints[i];
        if (!wanted.empty() && std::ranges::find(wanted, joint.name) == wanted.end()) continue;
        const auto& [right, down, origin] = places[i];
        shapes += "<g transform=\"matrix(";
        for (const float value : {right.x, right.y, down.x, down.y, origin.x, origin.y}) {
            shapes += std::to_string(value) + " ";
        }
        shapes += ")\">" + ShapesAt(sheet, joint) + "</g>";
    }
    return shapes;
}

FigurePose::FigurePose(std::string_view figure, std::string_view motion, float seconds, FigureSlip slip)
    : _sheet(&SheetOf(figure)), _motion(motion), _seconds(seconds), _slip(std::move(slip))
{
}

Vector2 FigurePose::PlaceOf(std::string_view joint) const
{
    const auto& joints = _sheet->shape.joints;
    const auto found = std::ranges::find(joints, joint, &FigureJoint::name);
    if (found == joints.end()) return {};
    const auto places = PlaceJoints(*_sheet, _motion, _seconds, _slip);
    const Vector2 at = places[static_cast<std::size_t>(found - joints.begin())].origin;
    return Vector2{at.x, -at.y} / _sheet->shape.height;
}

bool FigurePose::Has(std::string_view figure, std::string_view motion)
{
    return SheetOf(figure).shape.motions.contains(std::string(motion));
}

bool FigurePose::Loops(std::string_view figure, std::string_view motion)
{
    const auto& known = SheetOf(figure).MotionNamed(std::string(motion));
    return known.loops || known.stays;
}

float FigurePose::Length(std::string_view figure, std::string_view motion)
{
    return SheetOf(figure).MotionNamed(std::string(motion)).length;
}

std::string WithSkin(std::string_view figure, std::string_view skin)
{
    std::string name(figure.substr(0, figure.find(':')));
    return skin.empty() ? name : name + ":" + std::string(skin);
}

}
