#pragma once

#include "data/sdk/TABattleParams.h"
#include "engine/fields.h"

// What the analytics events carry, as TASDK::Track sends it. A record with an Event belongs to that one; the others are
// parts of records. Names are final, odd spellings included.
namespace ta {
namespace TAEvents = Tessel::SDK::Analytics::TAEvents;

struct ActiveTemplate02_draw {
    static constexpr const char* Event = TAEvents::ActiveTemplate02_draw;
    int draw_type{}, draw_total{};
    std::vector<int> draw_result;
    int draw_loop{}, dragon_wave{};
};
FIELDS(ActiveTemplate02_draw, draw_type, draw_total, draw_result, draw_loop, dragon_wave)

struct ActiveTemplate02_total_draw {
    static constexpr const char* Event = TAEvents::ActiveTemplate02_total_draw;
    int loop_total{}, reward_stage{};
};
FIELDS(ActiveTemplate02_total_draw, loop_total, reward_stage)

struct FarmUnlockPot {
    static constexpr const char* Event = TAEvents::FarmUnlockPot;
    int pot_num{}, task_main_chapter{}, bee_num{};
};
FIELDS(FarmUnlockPot, pot_num, task_main_chapter, bee_num)

struct FarmUnlockBee {
    static constexpr const char* Event = TAEvents::FarmUnlockBee;
    int unlock_bee_num{}, bee_num{}, pot_num{}, main_level_id{};
};
FIELDS(FarmUnlockBee, unlock_bee_num, bee_num, pot_num, main_level_id)

struct GardenList {
    int pot_id{}, gardenplant_id{}, bee_plan{};
};
FIELDS(GardenList, pot_id, gardenplant_id, bee_plan)

struct FarmPlantChange {
    static constexpr const char* Event = TAEvents::FarmPlantChange;
    std::vector<GardenList> garden_list;
};
FIELDS(FarmPlantChange, garden_list)

struct FarmPlantAccelerate {
    static constexpr const char* Event = TAEvents::FarmPlantAccelerate;
    int accelerate_type{}, accelerate_pot_id{}, accelerate_gardenplant_id{};
};
FIELDS(FarmPlantAccelerate, accelerate_type, accelerate_pot_id, accelerate_gardenplant_id)

struct PlantGainReward {
    int item_id{}, item_num{};
};
FIELDS(PlantGainReward, item_id, item_num)

struct FarmPlantGain {
    static constexpr const char* Event = TAEvents::FarmPlantGain;
    int gain_gardenplant_id{}, gain_gardenplant_quality{};
    std::vector<PlantGainReward> plant_gain_reward;
};
FIELDS(FarmPlantGain, gain_gardenplant_id, gain_gardenplant_quality, plant_gain_reward)

struct ShopCoin {
    static constexpr const char* Event = TAEvents::ShopCoin;
    int shop_coin_stall{}, shop_coin_num{};
};
FIELDS(ShopCoin, shop_coin_stall, shop_coin_num)

struct FoundReward {
    static constexpr const char* Event = TAEvents::FoundReward;
    int found_type{};
    std::string found_price;
    int found_stage{};
};
FIELDS(FoundReward, found_type, found_price, found_stage)

struct CarnivalTaskFinish {
    static constexpr const char* Event = TAEvents::CarnivalTaskFinish;
    int carnival_task_id{}, carnival_time_left{};
};
FIELDS(CarnivalTaskFinish, carnival_task_id, carnival_time_left)

struct CarnivalExchange {
    static constexpr const char* Event = TAEvents::CarnivalExchange;
    int carnival_exchange_id{}, carnival_exchange_num{};
};
FIELDS(CarnivalExchange, carnival_exchange_id, carnival_exchange_num)

struct CarnivalItemChange {
    static constexpr const char* Event = TAEvents::CarnivalItemChange;
    int carnival_item_change_num{}, carnival_item_change_isadd{}, carnival_item_change_bef{},
        carnival_item_change_aft{};
    std::string carnival_item_change_reason;
};
FIELDS(CarnivalItemChange, carnival_item_change_num, carnival_item_change_isadd, carnival_item_change_bef,
       carnival_item_change_aft, carnival_item_change_reason)

struct Task7DayFinish {
    static constexpr const char* Event = TAEvents::Task7DayFinish;
    int task7day_task_id{}, task7day_daylock{};
};
FIELDS(Task7DayFinish, task7day_task_id, task7day_daylock)

struct Task7DayBuy {
    static constexpr const char* Event = TAEvents::Task7DayBuy;
    int task7day_giftpack_id{};
};
FIELDS(Task7DayBuy, task7day_giftpack_id)

struct Task7DayActivity {
    static constexpr const char* Event = TAEvents::Task7DayActivity;
    int task7day_activity_num{}, task7day_daylock{};
};
FIELDS(Task7DayActivity, task7day_activity_num, task7day_daylock)

struct Task7DayReward {
    int resource_id{}, resource_num{};
};
FIELDS(Task7DayReward, resource_id, resource_num)

struct Task7DayBox {
    static constexpr const char* Event = TAEvents::Task7DayBox;
    int task7day_box_step{}, task7day_daylock{};
    std::vector<Task7DayReward> task7day_reward;
};
FIELDS(Task7DayBox, task7day_box_step, task7day_daylock, task7day_reward)

struct Grade {
    static constexpr const char* Event = TAEvents::Grade;
    int grade_up{};
};
FIELDS(Grade, grade_up)

struct OpenWindow {
    static constexpr const char* Event = TAEvents::OpenWindow;
    std::string open_window_function;
};
FIELDS(OpenWindow, open_window_function)

struct CloseWindow {
    std::string close_window_function;
};
FIELDS(CloseWindow, close_window_function)

struct TipsTriggerSet {
    static constexpr const char* Event = TAEvents::TipsTriggerSet;
    std::string tips_function;
};
FIELDS(TipsTriggerSet, tips_function)

struct ButtonClick {
    static constexpr const char* Event = TAEvents::ButtonClick;
    std::string button_function;
};
FIELDS(ButtonClick, button_function)

struct ItemTraceGroup {
    int after{}, before{}, count{}, is_added{}, item_id{};
    std::string reason;
};
FIELDS(ItemTraceGroup, after, before, count, is_added, item_id, reason)

struct TraceItemStruct {
    int item_id{}, count{};
};
FIELDS(TraceItemStruct, item_id, count)

struct ItemTrace {
    static constexpr const char* Event = TAEvents::ItemTrace;
    std::vector<ItemTraceGroup> res_object_group;
    std::vector<TraceItemStruct> count_group;
};
FIELDS(ItemTrace, res_object_group, count_group)

struct TechnologyUpgrade {
    static constexpr const char* Event = TAEvents::TechnologyUpgrade;
    int technology_id{};
};
FIELDS(TechnologyUpgrade, technology_id)

struct TalentGet {
    static constexpr const char* Event = TAEvents::TalentGet;
    int talent_item{}, talent_final{};
    std::vector<int> talent_choose;
};
FIELDS(TalentGet, talent_item, talent_final, talent_choose)

struct TalentUpgrade {
    static constexpr const char* Event = TAEvents::TalentUpgrade;
    int talent_id{};
};
FIELDS(TalentUpgrade, talent_id)

struct AdGet {
    static constexpr const char* Event = TAEvents::AdGet;
    bool ad_get_result{};
};
FIELDS(AdGet, ad_get_result)

struct AdPlaySuccess {
    static constexpr const char* Event = TAEvents::AdPlaySuccess;
    int ad_type_id{};
};
FIELDS(AdPlaySuccess, ad_type_id)

struct AdReward {
    int ad_type_id{}, ad_reward_id{}, ad_reward_num{};
};
FIELDS(AdReward, ad_type_id, ad_reward_id, ad_reward_num)

struct WarehouseSellResources {
    static constexpr const char* Event = TAEvents::WarehouseSellResources;
    int resource_id{}, gold_num{}, resource_num{};
};
FIELDS(WarehouseSellResources, resource_id, gold_num, resource_num)

struct CompleteTask {
    static constexpr const char* Event = TAEvents::CompleteTask;
    int task_id{};
};
FIELDS(CompleteTask, task_id)

struct CompleteTaskChapter {
    static constexpr const char* Event = TAEvents::CompleteTaskChapter;
    int task_chapter_id{};
};
FIELDS(CompleteTaskChapter, task_chapter_id)

struct ActiveTaskComplete {
    static constexpr const char* Event = TAEvents::ActiveTaskComplete;
    int active_task_id{}, active_task_group{};
};
FIELDS(ActiveTaskComplete, active_task_id, active_task_group)

struct CompleteActivityReward {
    static constexpr const char* Event = TAEvents::CompleteActivityReward;
    int activ_stage{};
    std::string activ_type;
};
FIELDS(CompleteActivityReward, activ_stage, activ_type)

struct CompleteTaskMain {
    static constexpr const char* Event = TAEvents::CompleteTaskMain;
    int task_main_id{};
};
FIELDS(CompleteTaskMain, task_main_id)

struct NewplayerGuide {
    static constexpr const char* Event = TAEvents::NewplayerGuide;
    int guide_step{};
};
FIELDS(NewplayerGuide, guide_step)

struct TaskJump {
    static constexpr const char* Event = TAEvents::TaskJump;
    int task_id{};
};
FIELDS(TaskJump, task_id)

struct ConnetUs {
    static constexpr const char* Event = TAEvents::ConnectUs;
    std::string connect_us, connect_email;
};
FIELDS(ConnetUs, connect_us, connect_email)

struct CostMaterials {
    std::string cost_materials_type;
    int cost_materials_id{}, cost_materials_level{}, cost_materials_num{};
};
FIELDS(CostMaterials, cost_materials_type, cost_materials_id, cost_materials_level, cost_materials_num)

struct ShopDay {
    static constexpr const char* Event = TAEvents::ShopDay;
    int props_id{}, props_discount{};
};
FIELDS(ShopDay, props_id, props_discount)

struct ShopBox {
    static constexpr const char* Event = TAEvents::ShopBox;
    int box_id{}, cost_type{};
    std::vector<int> box_props_id;
};
FIELDS(ShopBox, box_id, cost_type, box_props_id)

struct CheckInReward {
    int resource_id{}, resource_num{};
};
FIELDS(CheckInReward, resource_id, resource_num)

struct CheckIn {
    static constexpr const char* Event = TAEvents::CheckIn;
    int checkin_type{}, checkin_day{}, checkin_loop{};
    std::vector<CheckInReward> checkin_reward;
};
FIELDS(CheckIn, checkin_type, checkin_day, checkin_loop, checkin_reward)

struct TiliConsume {
    static constexpr const char* Event = TAEvents::TiliConsume;
    int tili_consume_num{}, tili_comsume_way{};
};
FIELDS(TiliConsume, tili_consume_num, tili_comsume_way)

struct Share {
    static constexpr const char* Event = TAEvents::Share;
    std::string share_way;
};
FIELDS(Share, share_way)

struct GiftCode {
    static constexpr const char* Event = TAEvents::GiftCode;
    int code_id{};
};
FIELDS(GiftCode, code_id)

struct DataReset {
    static constexpr const char* Event = TAEvents::DataReset;
    std::string reset_type;
};
FIELDS(DataReset, reset_type)

struct PatrolReward {
    int item_id{}, item_num{};
    std::string item_type;
};
FIELDS(PatrolReward, item_id, item_num, item_type)

struct LevelPatrol {
    static constexpr const char* Event = TAEvents::LevelPatrol;
    int patrol_type{}, patrol_level{};
    std::vector<PatrolReward> patrol_reward;
};
FIELDS(LevelPatrol, patrol_type, patrol_level, patrol_reward)

struct IdleGet {
    int item_id{}, item_num{};
    std::string item_type;
};
FIELDS(IdleGet, item_id, item_num, item_type)

struct IdleReward {
    static constexpr const char* Event = TAEvents::IdleReward;
    int idle_get_type{}, idle_get_time{}, idle_get_level{};
    std::vector<IdleGet> idle_get;
};
FIELDS(IdleReward, idle_get_type, idle_get_time, idle_get_level, idle_get)

struct SetAdTag {
    static constexpr const char* Event = TAEvents::SetAdTag;
    std::string ad_tag, ad_tag_base64;
};
FIELDS(SetAdTag, ad_tag, ad_tag_base64)

struct ScoreType {
    static constexpr const char* Event = TAEvents::ScoreType;
    int score_type{};
};
FIELDS(ScoreType, score_type)

struct RechargeOrderShipped {
    static constexpr const char* Event = TAEvents::RechargeOrderShipped;
    std::string transaction_id, cp_order_id, receipt, goods_id;
    double price{};
    std::string currency, paychannel, goods_type, goods_name;
    int environment{};
};
FIELDS(RechargeOrderShipped, transaction_id, cp_order_id, receipt, goods_id, price, currency, paychannel, goods_type,
       goods_name, environment)

struct RechargeGetCpOrderId {
    static constexpr const char* Event = TAEvents::RechargeGetCpOrderId;
    std::string cp_order_id, goods_id, goods_type, goods_name;
};
FIELDS(RechargeGetCpOrderId, cp_order_id, goods_id, goods_type, goods_name)

struct Recharge {
    static constexpr const char* Event = TAEvents::Recharge;
    std::string transaction_id, cp_order_id, receipt, goods_id;
    double price{};
    std::string currency, paychannel, goods_type, goods_name;
    int environment{};
};
FIELDS(Recharge, transaction_id, cp_order_id, receipt, goods_id, price, currency, paychannel, goods_type, goods_name,
       environment)

struct RechargePending {
    static constexpr const char* Event = TAEvents::RechargePending;
    std::string cp_order_id, goods_id, goods_type, goods_name;
};
FIELDS(RechargePending, cp_order_id, goods_id, goods_type, goods_name)

struct RechargeFail {
    static constexpr const char* Event = TAEvents::RechargeFail;
    std::string cp_order_id, goods_id, goods_type;
    int recharge_fail_reason{};
    std::string recharge_fail_rea_str;
};
FIELDS(RechargeFail, cp_order_id, goods_id, goods_type, recharge_fail_reason, recharge_fail_rea_str)

struct EquipEquipment {
    int equipment_id{}, changed_equipment_id{}, changed_equipment_lv{};
};
FIELDS(EquipEquipment, equipment_id, changed_equipment_id, changed_equipment_lv)

struct SeasonPassLevel {
    static constexpr const char* Event = TAEvents::SeasonPassLevel;
    int season_pass_lv{};
};
FIELDS(SeasonPassLevel, season_pass_lv)

struct TotalRechargeChange {
    static constexpr const char* Event = TAEvents::TotalRechargeChange;
    int total_recharge_day{}, total_recharge_loop{};
};
FIELDS(TotalRechargeChange, total_recharge_day, total_recharge_loop)

struct TotalRechargeReward {
    static constexpr const char* Event = TAEvents::TotalRechargeReward;
    int total_recharge_stage{}, total_recharge_loop{}, total_recharge_drop_id{};
};
FIELDS(TotalRechargeReward, total_recharge_stage, total_recharge_loop, total_recharge_drop_id)

struct SystemUnlock {
    static constexpr const char* Event = TAEvents::SystemUnlock;
    std::string system_name;
};
FIELDS(SystemUnlock, system_name)

struct HeroLevel {
    static constexpr const char* Event = TAEvents::HeroLevel;
    int hero_id{}, hero_type{}, level_num{}, upgrade_type{}, level_bef{};
};
FIELDS(HeroLevel, hero_id, hero_type, level_num, upgrade_type, level_bef)

struct HeroSynthesis {
    static constexpr const char* Event = TAEvents::HeroSynthesis;
    int hero_synthesis_id{}, hero_quality{}, hero_type{}, main_cost_id{};
    std::vector<CostMaterials> cost_materials;
};
FIELDS(HeroSynthesis, hero_synthesis_id, hero_quality, hero_type, main_cost_id, cost_materials)

struct VipExchange {
    static constexpr const char* Event = TAEvents::VipExchange;
    int vip_ticket_have{}, vip_ticket_use{}, vip_ticket_left{};
};
FIELDS(VipExchange, vip_ticket_have, vip_ticket_use, vip_ticket_left)

struct DragonTreasureReward {
    int resource_id{}, resource_num{};
};
FIELDS(DragonTreasureReward, resource_id, resource_num)

struct DragonTreasureDraw {
    static constexpr const char* Event = TAEvents::DragonTreasureDraw;
    int draw_type{}, draw_total{};
    std::vector<DragonTreasureReward> draw_reward;
    int draw_luck{}, dragon_crystal{};
};
FIELDS(DragonTreasureDraw, draw_type, draw_total, draw_reward, draw_luck, dragon_crystal)

struct DragonTreasureExchange {
    static constexpr const char* Event = TAEvents::DragonTreasureExchange;
    int exchange_item{}, dragon_crystal_bfo{}, dragon_crystal_use{}, dragon_crystal_aft{};
};
FIELDS(DragonTreasureExchange, exchange_item, dragon_crystal_bfo, dragon_crystal_use, dragon_crystal_aft)

struct DragonTreasureTotalDraw {
    static constexpr const char* Event = TAEvents::DragonTreasureTotalDraw;
    int draw_total{}, reward_stage{};
};
FIELDS(DragonTreasureTotalDraw, draw_total, reward_stage)

struct TreeFruit {
    int tree_fruit_id{}, tree_id{}, tree_fruit_quality{};
};
FIELDS(TreeFruit, tree_fruit_id, tree_id, tree_fruit_quality)

struct TreeFruitInsert {
    static constexpr const char* Event = TAEvents::TreeFruitInsert;
    int tree_fruit_up_id{}, tree_fruit_down_id{}, tree_id{};
    std::vector<TreeFruit> tree_fruit;
};
FIELDS(TreeFruitInsert, tree_fruit_up_id, tree_fruit_down_id, tree_id, tree_fruit)

struct TreeFruitSynthesis {
    static constexpr const char* Event = TAEvents::TreeFruitSynthesis;
    std::vector<int> tree_fruit_use, tree_fruit_get;
};
FIELDS(TreeFruitSynthesis, tree_fruit_use, tree_fruit_get)

struct TreeFruitRefine {
    static constexpr const char* Event = TAEvents::TreeFruitRefine;
    int tree_fruit_refine_bef{}, tree_fruit_refine_aft{};
};
FIELDS(TreeFruitRefine, tree_fruit_refine_bef, tree_fruit_refine_aft)

struct BossPackBuy {
    static constexpr const char* Event = TAEvents::BossPackBuy;
    int boss_pack_id{};
};
FIELDS(BossPackBuy, boss_pack_id)

struct DiamondChange {
    static constexpr const char* Event = TAEvents::DiamondChange;
    int diamond_after{}, diamond_before{}, diamond_count{}, diamond_is_added{}, diamond_item_id{};
    std::string diamond_reason;
};
FIELDS(DiamondChange, diamond_after, diamond_before, diamond_count, diamond_is_added, diamond_item_id, diamond_reason)

struct PiggyBuy {
    static constexpr const char* Event = TAEvents::PiggyBuy;
    int piggy_stage{}, piggy_multiple{};
};
FIELDS(PiggyBuy, piggy_stage, piggy_multiple)

struct PiggyAbandon {
    static constexpr const char* Event = TAEvents::PiggyAbandon;
    int piggy_stage{}, piggy_multiple{}, abandon_type{};
};
FIELDS(PiggyAbandon, piggy_stage, piggy_multiple, abandon_type)

}
