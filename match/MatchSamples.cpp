#include "app/ServiceLocator.h"
#include "match/MatchScene.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

const Samples samples("match", {{"MatchScene", [] { return ServiceLocator::UI->LoadScene(MatchScene::Name); }}});

} // namespace
} // namespace client
