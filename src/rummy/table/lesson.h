#pragma once
#include "table/tutorial.h"

namespace cr {

/// The 13- and the 10-card table, as lessons use it.
LessonTable MakeRummyLesson(Action leave);

}  // namespace cr
