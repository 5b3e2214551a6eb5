#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/canvas.h"
#include "engine/render/figure.h"
#include "engine/render/pictures.h"

// What the files of a paper figure say. A rig has the joints and motions that many figures share; a figure has its
// colours and chooses what is pinned to each joint.
namespace engine {

struct FigureKey {
    float time = 0;
    float value = 0;
};

// How a joint moves: by keys from which it glides to the next.
struct FigureTrack {
    std::vector<FigureKey> turn;  // degrees, clockwise
    std::vector<FigureKey> x, y;
    std::vector<FigureKey> wide, high;  // 1 is the drawing's own size
};

struct FigureMotion {
    float length = 1;
    bool loops = true;
    bool stays = false;  // as it is at its end, until another begins
    std::map<std::string, FigureTrack> joints;
};

struct FigureJoint {
    std::string name;
    std::string parent;
    float x = 0;  // from the parent's joint
    float y = 0;
    float turn = 0;                  // at rest
    bool hangs = false;              // straight down, however its parent turns
    std::vector<std::string> parts;  // what is pinned to it, from below, as files of content/figures/parts
    std::vector<std::string> only;   // the motions in which it is there, a changed face for instance; else always
};

struct FigureRig {
    std::string like;    // a rig whose motions it shares; one of the same name here changes the joints that it names
    float height = 200;  // of the figure
    float reach = 100;   // of each part, from its joint to all sides
    std::map<std::string, std::string> colors;   // as the parts are painted
    std::map<std::string, std::string> instead;  // parts that look different from this side; "" hides one
    std::vector<FigureJoint> joints;             // from the back to the front
    std::map<std::string, FigureMotion> motions;
};

struct FigureSheet {
    std::string name;
    std::string rig = "person";
    std::map<std::string, std::string> colors;              // instead of the rig's
    std::map<std::string, std::vector<std::string>> parts;  // instead of the rig's, for each joint
    std::map<std::string, FigureMotion> motions;            // besides the rig's
    FigureRig shape;                                        // the rig with all of this applied

    const FigureMotion& MotionNamed(const std::string& motion) const;
};

// Where each joint of the sheet lies, in the rig's lengths from the feet.
std::vector<Affine> PlaceJoints(const FigureSheet&, const std::string& motion, float seconds,
                                const FigureSlip& slip = {});

// What is pinned to a joint, its origin on the joint. `pixels` is the size of a part's whole drawing.
Draft DraftPart(const FigureSheet&, const FigureJoint&, int pixels);

// A figure in a pose for drawings to show, its feet at the origin. Where joints are named, "behind head", it is only
// what is pinned to them.
std::string FigureShapes(std::string_view figure, const std::string& motion, float seconds, std::string_view joints);

}
