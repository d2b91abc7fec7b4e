"""The tournament."""
import unittest

from fixtures import Days
import clock


class CompetitionTest(Days):
    def test_a_tournament_is_played_to_its_end_and_begins_anew(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_ContestSignup", teamNum=0)
        phases = []
        for _ in range(27 * 4):  # quarters of a minute
            status = dict(self.ask("CG_Get_ContestStatus"))["GC_Get_ContestStatus"]
            if phases[-1:] != [(status["status"], status["round"])]:
                phases.append((status["status"], status["round"]))
            clock.ahead += 1 / 240
        auditions = [(status, round) for round in range(1, 9) for status in (3, 5 if round == 8 else 4)]
        finals = [(status, round) for round in range(1, 4) for status in (8, 10 if round == 3 else 9)]
        self.assertEqual([(1, 0), (2, 0), *auditions, (7, 0), *finals, (11, 0), (1, 0)], phases)
        self.assertIn("Competition_Mail_Place", str(self.ask("CG_Get_EmailList")))
        self.assertEqual(1, self.letters("function_tournament"), "what the matches brought and nobody took")
        fought = dict(self.ask("CG_Get_SelfContest"))["GC_Get_SelfContest"]
        self.assertGreaterEqual(len(fought["histroyEliminateInfoList"]), 4)


if __name__ == "__main__":
    unittest.main()
