#include "game/appearance/SettlerVisualRig.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/model/ImportedBody.h"

namespace Vantreth
{
SettlerVisualRig::SettlerVisualRig() : fields(std::make_unique<Fields>()) {}
SettlerVisualRig::~SettlerVisualRig() = default;

void SettlerVisualRig::Configure(SettlerAgent* owner, int appearanceSeed, FamilyLifeStage lifeStage)
{
    const SettlerLook look = SettlerLook::Of(appearanceSeed, lifeStage);
    fields->agent = owner;
    fields->visualStage = look.Stage;
    fields->inspectionStanceSign = InspectionStanceSign(appearanceSeed);
    fields->animationOffset = static_cast<float>(ChosenPlace(appearanceSeed, 997)) * 0.017f;
    fields->faceDetailName = look.FaceDetailName();
    fields->appearanceSummary = look.Summary();
    fields->portraitIdentitySummary = PortraitIdentityLabel(look.Traits.Hair, look.Traits.Eye, look.AccentStyle);

    BuildModel(Object(), *fields, look);
    fields->steps = Remainder(fields->animationOffset, 1);
}

const std::string& SettlerVisualRig::AppearanceSummary() const { return fields->appearanceSummary; }
const std::string& SettlerVisualRig::PortraitIdentitySummary() const { return fields->portraitIdentitySummary; }
float SettlerVisualRig::WorldHeight() const { return fields->worldHeight; }
SceneObject* SettlerVisualRig::ModelRoot() const { return fields->modelRoot; }
SceneObject* SettlerVisualRig::Chest() const { return fields->torso; }
SceneObject* SettlerVisualRig::Head() const { return fields->head; }
float SettlerVisualRig::HeadRadius() const { return fields->headRadius; }

Vector3 SettlerVisualRig::InteractionWorldPosition() const
{
    if (const ImportedBody* const body = fields->importedBody) return body->Center();
    const SceneObject* root = fields->modelRoot;
    // In bed it is not where its feet would be.
    if (fields->lying > 0.5f && fields->torso) return fields->torso->Position();
    return (root ? root->Position() : Object().Position()) + Vector3(0, fields->worldHeight / 2, 0);
}

bool SettlerVisualRig::IsFocusedInspectionActive() const { return Time::Unscaled() < fields->focusedInspectionUntil; }
bool SettlerVisualRig::IsFocusedPortraitSurfaceActive() const { return fields->focusedPortraitSurfaceActive; }
int SettlerVisualRig::FocusedPortraitRendererCount() const
{
    return static_cast<int>(fields->portraitSurfaceRenderers.size());
}
}
