"""The other players, whom the server makes up so that all lists tell of one world. Rules keep their keys, and who(game, key) is the
person: somebody with a name, a face, a level, a club, a server and a team, as he is now or was at a moment.

person       who somebody is
population   who there is, and on which servers
strangers    what they are called and look like, and how far they are when the player meets them
growth       how they get on from then on
clubs        to which clubs they belong
line_ups     the heroes with whom they fight
outfits      what these heroes wear
records      how messages write a player or a hero
cards        what a tap on somebody shows
opponents    who is a match for the player
contests     what they have and do, and rankings
replays      fights against them, and the reports of these
matches      fights between them in a championship
"""
from rules.people.person import INVENTED, Monsters, Person, Player, Robot, role_key, who  # noqa: F401
