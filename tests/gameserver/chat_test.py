"""What the neighbours say."""
import unittest

from fixtures import CODEC, Days
from game import Login
from game_tables import Record


class ChatTest(Days):
    def test_each_line_is_heard_once(self):
        self.ask("CG_Loading_Role")
        self.pass_time(60_000)
        login = Login(self.game.centre, self.player.uid, self.player)
        heard = []
        for request in "CG_Sys_GetTime", "CG_Loading_Role", "CG_Sys_GetTime":
            answers = self.game.decide(login, CODEC.lists.requests[request], Record({}), "usual")
            heard += [(line["creatTime"], line["uid"]) for name, values in answers if name == "GC_WorldOut_Content" for line in values["worldOutList"]]
            self.pass_time(60_000)
        self.assertGreater(len(heard), 6)
        self.assertEqual(sorted(set(heard)), sorted(heard))


if __name__ == "__main__":
    unittest.main()
