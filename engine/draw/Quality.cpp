/*
 * Gives the quality settings their starting values; as 24 is below the detailed distance of 32,
 * the sun's shadows start hidden.
 */
#include "engine/draw/Quality.h"

namespace Engine
{
int Quality::FrameRate = 60;
int Quality::PixelLights = 4;
bool Quality::HasShadows = true;
float Quality::ShadowDistance = 24;
int Quality::ShadowResolution = 2048;
int Quality::ShadowCascades = 2;
float Quality::DetailBias = 1;
bool Quality::HasAnisotropicFilter = false;
int Quality::MultiSampling = 0;
bool Quality::LetsDeviceSleep = true;
bool Quality::IsFullScreen = false;
}
