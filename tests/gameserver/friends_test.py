"""Friends and invitations."""
from fixtures import Days, Login, clock, kit, unittest
from services import PLACES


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

    def test_what_company_has_earned_comes_by_mail_the_next_day_unless_it_was_collected(self):
        for is_collected in False, True:
            self.start("veteran")
            self.ask("CG_Loading_Role")
            if is_collected:
                self.assertTrue(self.granted("CG_Get_ActionReward"))
            self.pass_time(kit.DAY)
            self.ask("CG_Loading_Role")
            self.assertEqual(not is_collected, bool(self.letters("Invite_Title")))

    def test_a_friend_who_was_invited_plays_from_the_next_day_on_and_brings_stamina_once(self):
        self.start("keeper")
        self.game.logins[self.player.uid] = Login(self.game.centre, self.player.uid, self.player)
        script = lambda name, **form: PLACES[name](self.game, {"passportId": str(self.player.uid)} | form)
        senders = lambda: dict(self.ask("CG_Show_Draw_Data"))["GC_Show_Draw_Data"]["nameList"]
        script("addFaceBookFriend.py", fbFriendNames="Dorian Ash|A stranger")
        self.assertEqual([], senders(), "before the account is linked")
        script("buildFaceBook.py", fbName="Wick")
        for days, plays in (0, False), (1, True), (1, True):
            self.pass_time(days * kit.DAY)
            self.stay()
            self.assertEqual(plays, "Dorian Ash" in senders())
            self.assertEqual(plays, "Dorian Ash" in script("sendFaceBookFriend.py").split(";")[2])
            self.assertEqual(plays, self.letters("FBInvite_Entry"))

    def test_whoever_hears_the_player_wants_to_be_his_friend_and_gives_a_heart_back(self):
        self.start("newcomer")
        share = {"type": 0, "intParamList": [], "longParamList": [], "stringParamList": []}
        for _ in range(2):
            self.ask("CG_Send_WorldOut", msgtype=0, content="Hello!", chatParamBean=share)
        key, = [each["roleId"] for each in self.login("GC_Friend_Init")["applyList"]]
        accept, give, collect = 4, 6, 7
        self.assertEqual([True, True, True, False], [
            self.granted("CG_Friend_Operate", operateStateId=each, roleId=key) for each in (accept, give, collect, collect)])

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
