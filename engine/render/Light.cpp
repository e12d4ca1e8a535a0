#include "engine/render/Light.h"

#include "engine/core/Single.h"

namespace Engine {

REGISTER(Light)
REGISTER(LightProbes)

SceneFog& SceneFog::Current() { return Single<SceneFog>(); }

namespace {
struct ProbesInForce {
  Ref<LightProbes> set;
};
}  // namespace

Ref<LightProbes>& LightProbes::Current() { return Single<ProbesInForce>().set; }

}  // namespace Engine
