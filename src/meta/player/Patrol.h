#pragma once

#include "engine/task.h"
#include "meta/common/Records.h"

// A patrol comes home at once with what the garden would earn in hours. It costs a film, once a day, a rain barrel, or
// tickets: so many times a day, and as often as he likes for whoever has the diamond card.
namespace ZavUroz::Patrol {

IdAndCount GetPrice();  // without a film: a barrel as long as there is one
bool IsFilmLeft();
bool IsLimited();
int GetTimesADay();
int GetTimesLeft();  // for tickets

struct Finds {
    std::vector<RewardShow> sure, lucky;
};
Finds GetFinds();  // what it can bring

enum class Answer { Gone, TooFewTickets, NoMoreToday };
Answer Pay();
eng::Task<bool> Watch();  // it goes also when whoever asked has gone meanwhile

}
