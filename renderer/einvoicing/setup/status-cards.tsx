import { classes } from '#renderer/ui/classes.ts'

type Stage = 'none' | 'compliance' | 'production'

const STAGES: readonly Stage[] = ['none', 'compliance', 'production']

/** Each card is done from one stage on, and says `waiting` (or `ready`, with a compliance certificate) before. */
interface StatusCard {
  readonly label: string
  readonly from: Stage
  readonly done: string
  readonly waiting?: string
  readonly ready?: string
}

const CARDS: readonly StatusCard[] = [
  { label: 'وحدة الفوترة (EGS)', from: 'none', done: 'تم الإنشاء' },
  { label: 'طلب الشهادة (CSR)', from: 'none', done: 'تم التوليد' },
  { label: 'شهادة الامتثال (CCSID)', from: 'compliance', done: 'صدرت', waiting: 'لم تصدر' },
  {
    label: 'فحوصات المطابقة (6 مستندات)',
    from: 'production',
    done: 'اجتازها',
    waiting: 'بانتظار الشهادة',
    ready: 'جاهز للفحص',
  },
  { label: 'شهادة الإنتاج (PCSID)', from: 'production', done: 'صدرت', waiting: 'لم تصدر' },
  { label: 'الربط', from: 'production', done: 'مكتمل', waiting: 'لم يبدأ', ready: 'قيد التنفيذ' },
]

/** How far the onboarding has come; the stage is the type of the device's certificate. */
export const StatusCards = ({ stage }: { readonly stage: Stage }) => (
  <dl className="grid grid-cols-2 gap-3">
    {CARDS.map(({ label, from, done, waiting, ready = waiting }) => {
      const isDone = STAGES.indexOf(stage) >= STAGES.indexOf(from)
      return (
        <div
          key={label}
          className={classes(
            'rounded-medium border px-4 py-2',
            isDone ? 'bg-good-soft text-good' : 'bg-raised text-quiet',
          )}
        >
          <dt className="text-small">{label}</dt>
          <dd className="text-large font-semibold">{isDone ? done : stage === 'none' ? waiting : ready}</dd>
        </div>
      )
    })}
  </dl>
)
