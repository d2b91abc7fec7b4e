#pragma once

// What opens by itself in the city: the rows of `kPopUps`, of which one comes with each visit.
namespace game::city {

void BeginVisit();     // the player comes to the city
void EndCover();       // he is back from one of its screens: another visit, unless that was the pop-up
void OpenNextPopUp();  // what is due and may come now; in each frame

}  // namespace game::city
