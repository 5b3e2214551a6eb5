/*
 * Registers HomeCourseEditor, which has no fields to bind.
 */
#include "game/home/home_course_editor.h"

namespace Orvane {

FIELDS(HomeCourseEditor)

}
