#pragma once

#include "engine/task.h"
#include "meta/common/Records.h"

// Small services that many features share.
namespace ZavUroz::SimTools {

// Grants rewards at once and shows them when they are on disk. What keeps them from being granted twice (the chest is
// open, the day is checked in) changes first, in the same frame. Returns what the player has got.
std::vector<RewardShow> ShowReward(const ShowRewardStruct&, std::string_view reason, bool revealAlways = false);
eng::Task<> ShowRewardAsync(ShowRewardStruct, std::string reason, bool revealAlways = false);  // ends when all is seen
// What he has got already: the list, and after it whoever is rare in it introduces himself.
void ShowGranted(const std::vector<RewardShow>&, const std::string& title, bool revealAlways = false,
                 const std::function<void()>& closed = {});

// What a reward window lists. Boxes are opened; without `isMerge` what does not stack stands there one by one.
std::vector<RewardShow> GetRandomizedReward(const ItemCounts&, bool isMerge = true);

void ShowStringTipHud(const std::string& textKey);
void Refuse(const std::string& textKey);  // the same, for a no: what the player has tapped shakes
void RefuseWith(std::string text, const std::string& textKey = "");  // in words of its own; reports name the key

// Prices and shortages. Where something is missing the player learns how many, and where there is more; `left` runs
// when he goes there.
//
//   OnTap(*view->buy, [this] {
//       if (SimTools::SpendOrExplain(ItemId::Diamond, price, Reason::Sale)) Grant();
//   });
bool SpendOrExplain(int item, int count, std::string_view reason, std::function<void()> left = {});
// Only says that there are too few.
bool SpendOrRefuse(int item, int count, std::string_view reason, const std::string& textKey = "Tips_item_error_1");
bool ExplainLack(int item, int count, std::function<void()> left = {});  // false: he has enough
// The same, but first it says why not.
bool RefuseLack(int item, int count, const std::string& textKey, std::function<void()> left = {});
int SubResCheck(int item, int count);                                          // how many are missing
bool CheckResLackPop(int item, int missing, std::function<void()> left = {});  // false: nobody knows where to get it

// Small questions
bool IsInCity();                                  // and not in a battle, nor on the way
int GetCidTag(int id);                            // its first three digits
std::string GetQualityKey(int quality);           // text key
std::string GetFloorQualityBgIcon(int quality);   // the square frame
std::string GetCircleQualityBgIcon(int quality);  // the round one
const char* GetQualityTextColor(int quality);     // "ffba00"
std::string GetQualityName(int quality);          // in that colour
struct ChapterLevel {
    int chapter{1}, level{1};
};
ChapterLevel GetBoxChapterLevel(int level);                       // of a campaign level, as players count
eng::Vec3 OnCheckCameraEdge(eng::Vec3 camera, float cameraSize);  // kept over the city

}
