#include "battle/scene/BaseBattle.h"

namespace DAded {

// The ordinary one: a volley, and whoever it touches is struck.
static const Listed area{SkillKind{.type = ESkillType::Area}};

}
