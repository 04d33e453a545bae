#pragma once

#include "ui/offers/OfferWindow.h"

namespace ZavUroz {

OfferShow PushedPackShow(int pack);  // TimeGiftPackCfg

}
