#pragma once

// The city and the battle call what lies below them by its name alone: TableManager, not Tessel::TableManager.
namespace Tessel {}
namespace MainGame {
using namespace Tessel;
}
namespace Main {
using namespace Tessel;
}
namespace ZavUroz {
using namespace Tessel;
using namespace MainGame;
}
namespace garden {
using namespace ZavUroz;
}
namespace DAded {
using namespace ZavUroz;
}
