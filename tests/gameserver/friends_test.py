"""Friends and invitations."""
from fixtures import Days, clock, kit, unittest


class FriendsTest(Days):
    def guests(self):
        return self.login("GC_Get_Share")["invitationcount"]

    def test_a_guest_a_week_enters_the_players_code(self):
        counts = []
        for looks in 1, 60:
            clock.ahead = 0
            self.start("newcomer")
            before = self.guests()
            for _ in range(looks):
                self.pass_time(60 * kit.DAY / looks)
                self.stay()
            counts.append(self.guests() - before)
        self.assertIn(counts[0], (8, 9))
        self.assertEqual(*counts)
        self.assertTrue(self.granted("CG_Get_InvitationReward", invitationid=3), "for five guests")
        self.pass_time(300 * kit.DAY)
        self.assertEqual(20, self.guests())

    def test_a_neighbour_tells_his_code_once_and_it_is_good(self):
        self.start("keeper")
        for _ in range(3):
            self.stay()
            self.pass_time(kit.DAY)
        letters = [each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "Friends_MailCode"]
        self.assertEqual(1, len(letters))
        self.assertTrue(self.granted("CG_Invitation", invitationnum=letters[0]["contentParamList"][1]))


if __name__ == "__main__":
    unittest.main()
