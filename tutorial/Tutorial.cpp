#include "tutorial/Tutorial.h"

#include "tutorial/TutorialGesture.h"

namespace client {

void RegisterTutorial(Features& features) { features.Widget<TutorialGesture>(); }

} // namespace client
